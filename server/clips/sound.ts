import { wav } from '../art/kit/wav.ts';

const rate = 44_100;

/** Notes of each bar, as half tones above the key: a bass, then the chord. */
const bars = [
  [-24, 0, 4, 7, 11],
  [-15, -3, 0, 4, 7],
  [-19, -7, -3, 0, 4],
  [-17, -5, -1, 2, 7],
];

/** A calm piece of music as a WAV file: soft chords, and single notes like a music box. */
export function compose(seconds: number, seed: number): Buffer {
  const key = 220 * 2 ** ((seed % 7) / 12);
  const bar = Math.max(2, seconds / bars.length);
  const [left, right] = [new Float32Array(seconds * rate), new Float32Array(seconds * rate)];
  const play = (start: number, length: number, note: number, volume: number, place: number, attack: number) => {
    const pitch = (2 * Math.PI * key * 2 ** (note / 12)) / rate;
    const first = Math.floor(start * rate);
    const count = Math.min(Math.floor(length * rate), left.length - first);
    for (let at = 0; at < count; at++) {
      const time = at / rate;
      const swell = Math.min(1, time / attack) * Math.min(1, (length - time) / (length * 0.6));
      const wave = Math.sin(pitch * at) + 0.3 * Math.sin(2.003 * pitch * at) + 0.12 * Math.sin(2.996 * pitch * at);
      const value = wave * swell * swell * volume;
      left[first + at] = (left[first + at] as number) + value * (1 - place);
      right[first + at] = (right[first + at] as number) + value * place;
    }
  };
  bars.forEach((notes, index) => {
    const start = index * bar;
    notes.forEach((note, voice) => {
      play(start, bar * 1.4, note, voice ? 0.09 : 0.22, 0.3 + 0.1 * voice, 0.5);
    });
    for (let beat = 0; beat < 4; beat++) {
      const note = notes[1 + ((beat * 3 + seed + index) % 4)] ?? 0;
      play(start + (beat * bar) / 4, 1.6, note + 12, 0.13, beat % 2 ? 0.7 : 0.3, 0.006);
    }
  });
  soften(left);
  soften(right);
  return wav([left, right], rate);
}

/** Nothing is too loud, and the end fades away. */
function soften(samples: Float32Array): void {
  const fade = rate / 2;
  for (const [at, value] of samples.entries()) {
    samples[at] = Math.tanh(value) * Math.min(1, (samples.length - at) / fade);
  }
}
