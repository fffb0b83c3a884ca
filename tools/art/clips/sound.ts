import { seeded } from '../../../server/art/kit/random.ts';
import { wav } from '../../../server/art/kit/wav.ts';

export interface Mood {
  /** Tones of a soft chord, in hertz. */
  chord: readonly number[];
  /** How loud wind, rain or water is. */
  air?: number;
  /** Small bells, so many a second. */
  bells?: number;
}

const rate = 44100;

/** A quiet loop: a warm chord that breathes, some air, a few bells. Gives a WAV file. */
export function soundtrack(seconds: number, { chord, air = 0.03, bells = 0 }: Mood): Buffer {
  const count = Math.round(seconds * rate);
  const random = seeded(Math.round(chord.reduce((sum, tone) => sum + tone, 0)));
  const sides = [new Float32Array(count), new Float32Array(count)] as const;
  for (const [side, samples] of sides.entries()) {
    for (const [index, tone] of chord.entries()) {
      // Whole numbers of waves fit into the loop.
      const waves = Math.round(tone * (1 + 0.0016 * (side - 0.5) * (index + 1)) * seconds);
      const slow = 1 + (index % 2);
      for (let at = 0; at < count; at++) {
        const turn = (2 * Math.PI * at) / count;
        const breath = 0.6 + 0.4 * Math.sin(turn * slow + index * 1.7);
        const wave = Math.sin(turn * waves) + 0.22 * Math.sin(turn * waves * 2) + 0.07 * Math.sin(turn * waves * 3);
        samples[at] = (samples[at] as number) + (0.11 / Math.sqrt(chord.length)) * breath * wave;
      }
    }
    let low = 0;
    for (let at = -rate; at < count; at++) {
      low += (random() * 2 - 1 - low) * 0.06;
      if (at >= 0) samples[at] = (samples[at] as number) + low * air * 2.4;
    }
    for (let bell = 0; bell < bells * seconds; bell++) {
      const start = Math.floor(random() * count);
      const tone = (chord[Math.floor(random() * chord.length)] as number) * 4;
      for (let step = 0; step < rate * 1.4; step++) {
        const at = (start + step) % count;
        const ring = Math.exp(-step / (rate * 0.28)) * Math.min(1, step / 90);
        samples[at] = (samples[at] as number) + 0.045 * ring * Math.sin((2 * Math.PI * tone * step) / rate);
      }
    }
  }
  return wav(sides, rate);
}
