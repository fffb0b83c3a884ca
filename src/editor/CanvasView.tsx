import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import type { Off } from '../common/scope';

/** Anything that draws itself on a canvas and reads its touches. */
export interface DrawsItself {
  attach(element: HTMLCanvasElement): Off;
}

const whole: CSSProperties = { display: 'block', width: '100%', height: '100%', userSelect: 'none' };

/** Gives a canvas its place on the page; it fills its box. */
export function CanvasView({ canvas, name }: { canvas: DrawsItself; name?: string }) {
  const element = useRef<HTMLCanvasElement>(null);
  useLayoutEffect(() => canvas.attach(element.current as HTMLCanvasElement), [canvas]);
  return <canvas ref={element} style={whole} aria-label={name} />;
}
