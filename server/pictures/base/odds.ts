import { clamp } from '../../art/kit/color.ts';

/** How sure a net is, above zero for yes. Nobody is heard who is surer than these bounds. */
export function oddsOf(seen: number, least = 0.01, most = 1 - least): number {
  const value = clamp(seen, least, most);
  return Math.log(value / (1 - value));
}

export const likely = (odds: number): number => 1 / (1 + Math.exp(-odds));
