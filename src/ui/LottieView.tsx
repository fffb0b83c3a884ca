import type { AnimationItem } from 'lottie-web';
import { useEffect, useRef } from 'react';

interface LottieViewProps {
  /** Address of the animation's file. */
  src: string;
  loop?: boolean;
  className?: string | undefined;
}

/** Plays a vector animation. The player loads with the first one, apart from the app's own script. */
export function LottieView({ src, loop = true, className }: LottieViewProps) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    let item: AnimationItem | undefined;
    let gone = false;
    void import('lottie-web/build/player/lottie_light').then(({ default: player }) => {
      if (gone || !box.current) return;
      item = player.loadAnimation({ container: box.current, path: src, loop, autoplay: true, renderer: 'svg' });
    });
    return () => {
      gone = true;
      item?.destroy();
    };
  }, [src, loop]);
  return <div ref={box} className={className} aria-hidden />;
}
