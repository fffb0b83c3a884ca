/*
 * Draws progress as two SVG circles in the same place: a dark full track, and over it a gradient
 * arc whose dash length follows `progress`. The arc is left out at 0, where its round caps would
 * still paint a dot.
 */
import { useId } from 'react';

interface ProgressRingProps {
  /** 0 to 1. */
  progress: number;
  size: number;
  strokeWidth: number;
}

/** Fills clockwise from the top. */
export function ProgressRing({ progress, size, strokeWidth }: ProgressRingProps) {
  // The stroke finds its gradient by `url(#…)`, which looks through the whole document, so two
  // rings on a page need different ids.
  const gradient = useId();
  // A stroke lies half inside and half outside its radius: size 40 with strokeWidth 4 gives r 18,
  // and the outer edge ends at 20, just within the svg.
  const circle = { cx: size / 2, cy: size / 2, r: (size - strokeWidth) / 2, fill: 'none', strokeWidth };
  const percent = Math.round(progress * 100);
  return (
    <svg width={size} height={size} role="progressbar" aria-valuenow={percent} aria-valuemin={0} aria-valuemax={100}>
      {/* Bright along the inside of the ring, darker outwards. */}
      <radialGradient id={gradient} gradientUnits="userSpaceOnUse" cx={circle.cx} cy={circle.cy} r={1.8 * circle.r}>
        <stop offset={0.4} stopColor="#8e77f8" />
        <stop offset={0.6} stopColor="#544692" />
      </radialGradient>
      <circle {...circle} stroke="#1c1c20" />
      {progress > 0 && (
        <circle
          {...circle}
          stroke={`url(#${gradient})`}
          strokeLinecap="round"
          pathLength={1}
          strokeDasharray={`${progress} 1`}
          transform={`rotate(-90 ${size / 2} ${size / 2})`}
        />
      )}
    </svg>
  );
}
