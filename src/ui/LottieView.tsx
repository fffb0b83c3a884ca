import type { AnimationItem } from 'lottie-web';
import { useEffect, useRef } from 'react';
import { appLogWarning } from '../common/logger';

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
    const gone = new AbortController();
    let item: AnimationItem | undefined;
    async function play(): Promise<void> {
      const [{ default: player }, animationData] = await Promise.all([
        import('lottie-web/build/player/lottie_light'),
        fetch(src, gone).then((answer) => answer.json()),
      ]);
      if (gone.signal.aborted || !box.current) return;
      item = player.loadAnimation({ container: box.current, animationData, loop, autoplay: true, renderer: 'svg' });
    }
    // Its place stays empty then; nothing depends on it.
    play().catch((error) => gone.signal.aborted || appLogWarning(`Can't play ${src}`, error));
    return () => {
      gone.abort();
      item?.destroy();
    };
  }, [src, loop]);
  return <div ref={box} className={className} aria-hidden />;
}
