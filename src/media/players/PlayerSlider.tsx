import { useEffect, useEffectEvent, useRef } from 'react';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import type { VideoPlayer } from '../../platform/video-player';
import styles from './PlayerSlider.module.css';
import { fractionOf, playSpan, type Span, seekTo } from './playing';

interface PlayerSliderProps {
  player: VideoPlayer;
  span: Span;
  /** The clip stands still while the thumb is held, and plays from where it is let go. */
  playsAfter?: boolean;
  /** Hears where the thumb stands, from 0 to 1. */
  onMove?: (fraction: number) => void;
}

/** Follows a player frame by frame, without React, and moves it when the thumb is let go. */
export function PlayerSlider({ player, span, playsAfter = false, onMove }: PlayerSliderProps) {
  const texts = useTexts();
  const input = useRef<HTMLInputElement>(null);
  const isHeld = useRef(false);
  const { playing } = useValue(player.state);

  const show = useEffectEvent((fraction: number) => {
    input.current?.style.setProperty('--done', `${fraction}`);
    onMove?.(fraction);
  });
  const follow = useEffectEvent(() => {
    if (!input.current || isHeld.current) return;
    const fraction = fractionOf(player, span);
    input.current.value = `${fraction}`;
    show(fraction);
  });
  useEffect(() => {
    const off = player.position.subscribe(() => follow());
    let frame = 0;
    const next = () => {
      follow();
      frame = requestAnimationFrame(next);
    };
    if (playing) next();
    return () => {
      off();
      cancelAnimationFrame(frame);
    };
  }, [player, playing]);

  async function letGo(): Promise<void> {
    if (!isHeld.current) return;
    isHeld.current = false;
    await seekTo(player, span, input.current?.valueAsNumber ?? 0);
    if (playsAfter && !isHeld.current) await playSpan(player, span);
  }

  return (
    <input
      ref={input}
      className={styles.slider}
      type="range"
      aria-label={texts.duration}
      min={0}
      max={1}
      step="any"
      defaultValue={0}
      data-scrolls
      onPointerDown={() => {
        isHeld.current = true;
        if (playsAfter) player.pause();
      }}
      onChange={({ target }) => {
        if (isHeld.current) show(target.valueAsNumber);
        else void seekTo(player, span, target.valueAsNumber);
      }}
      onPointerUp={letGo}
      onPointerCancel={letGo}
    />
  );
}
