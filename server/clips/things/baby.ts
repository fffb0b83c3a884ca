import { onAnimal } from './hats.ts';
import { dot, eye, full, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose } from './thing.ts';

const skin = '#f8cba8';
const face = (isAsleep: boolean) =>
  oval(134, 176, 26, 17, '#f59a94') +
  oval(266, 176, 26, 17, '#f59a94') +
  (isAsleep
    ? line('M144 146q16 12 32 0M224 146q16 12 32 0', '#2b1a20', 6) + line('M186 188Q200 196 214 188', '#a8423e', 6)
    : eye(160, 146, 15) +
      eye(240, 146, 15) +
      shape('M166 178Q200 188 234 178Q228 216 200 216Q172 216 166 178Z', '#a8323a')) +
  oval(200, 166, 9, 6, '#e8a080');

/** Sits on the ground, 400 by 440, and waves. */
export function baby({ beat, does, tint = '#ffd76a', worn, held }: Pose): string {
  const isAsleep = does === 'sleep';
  const kick = isAsleep ? 0 : 8 * wave(beat);
  const [x, y] = isAsleep ? [124, 362] : [88 + kick, 262 - kick];
  const hands = dot(x, y, 20, skin) + dot(400 - x + 2 * kick, y + 2 * kick, 20, skin);
  const head =
    thin(dot(96, 152, 22, skin) + dot(304, 152, 22, skin)) +
    full(
      shape('M200 36C274 36 310 88 310 144C310 206 262 238 200 238C138 238 90 206 90 144C90 88 126 36 200 36Z', skin),
    ) +
    face(isAsleep) +
    thin(line('M196 52C168 30 190 2 214 12C234 24 218 44 206 36', '#8a5a34', 11)) +
    onAnimal(worn, 200, 143);
  return (
    (held ? group(`translate(${400 - x + 2 * kick} ${y + 2 * kick})`, held) : '') +
    thin(line(`M148 300L${x} ${y}M252 300L${400 - x + 2 * kick} ${y + 2 * kick}`, tint, 40) + hands) +
    soft(
      shape(
        'M200 220C262 220 288 320 286 384C284 420 250 428 200 428C150 428 116 420 114 384C112 320 138 220 200 220Z',
        tint,
      ),
    ) +
    thin(
      line(`M160 398L${96 - kick} 410M240 398L${304 + kick} 410`, tint, 48) +
        dot(80 - kick, 404, 26, skin) +
        dot(320 + kick, 404, 26, skin),
    ) +
    thin(dot(200, 288, 9, '#fff8ea') + dot(200, 326, 9, '#fff8ea')) +
    group(`rotate(${5 * wave(beat, 0.2) * (isAsleep ? 0.3 : 1)} 200 240)`, head)
  );
}
