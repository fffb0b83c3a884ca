import { type Level, parts } from './patches.ts';

/**
 * How much the seams of a filled hole show, for each pixel of its edge: steps that are higher than those within the pieces
 * themselves. In grass or gravel they are lost, on a wall they aren't.
 */
export function stepsIn({ w, h, look, open, kind }: Level, places: Int32Array, off: Float32Array): number {
  const from = (at: number) => ((places[at] as number) < 0 ? at : (places[at] as number));
  const colour = (at: number, part: number) =>
    (look[from(at) * parts + part] as number) + (off[at * 3 + part] as number);
  const within = (a: number, b: number, part: number) =>
    open[a] === 0 && open[b] === 0
      ? Math.abs((look[a * parts + part] as number) - (look[b * parts + part] as number))
      : 0;
  const roughness = (at: number) => (look[at * parts + 3] as number) + (look[at * parts + 4] as number);
  let [sum, edge] = [0, 1];
  for (let at = 0; at < w * h - w; at++)
    for (const step of [1, w]) {
      const next = at + step;
      if (!open[at] && !open[next]) continue;
      if (!open[at] || !open[next]) edge++;
      const [own, other] = [from(at), from(next)];
      if (other - own === step || kind[at] !== kind[next]) continue;
      let seen = 0;
      for (let part = 0; part < 3; part++)
        seen +=
          Math.abs(colour(at, part) - colour(next, part)) -
          Math.max(within(own, own + step, part), within(other, other - step, part));
      sum += Math.min(60, Math.max(0, seen / 3)) / (8 + (roughness(own) + roughness(other)) / 8);
    }
  return sum / edge;
}
