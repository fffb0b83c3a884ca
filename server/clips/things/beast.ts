import { onAnimal } from './hats.ts';
import { darker, dot, eye, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose } from './thing.ts';

export interface Coat {
  fur: string;
  dark: string;
  belly: string;
  /** Ears, as seen from the front, the right one; the other is mirrored. */
  ears: string;
  tail: 'thin' | 'bushy' | 'short' | 'curled';
  /** Drawn in place of the usual nose. */
  nose?: string;
  /** The color of a trunk in place of a nose. */
  trunk?: string;
  /** Drawn over the face, before the eyes. */
  face?: string;
  /** Drawn behind the head. */
  mane?: string;
  /** Drawn over the back. */
  back?: string;
  /** Color of the paws, where it is another. */
  paws?: string;
  /** Length of the legs; 1 is usual. */
  legs?: number;
}

const swing: Partial<Record<Pose['does'], number>> = { run: 40, walk: 20, jump: 30, dance: 14, play: 14 };

/** A leg with a knee, from the hip to the ground. */
function leg(x: number, hip: number, angle: number, wide: number, fill: string, length: number): string {
  const turn = (angle * Math.PI) / 180;
  const bend = Math.max(0, turn) * 0.9 + 0.1;
  const [kneeX, kneeY] = [x + Math.sin(turn) * length * 0.5, hip + Math.cos(turn) * length * 0.5];
  const [footX, footY] = [kneeX + Math.sin(turn - bend) * length * 0.5, kneeY + Math.cos(turn - bend) * length * 0.5];
  return line(`M${x} ${hip}L${kneeX} ${kneeY}L${footX} ${footY}h7`, fill, wide);
}

const eyes = (isShut: boolean) =>
  isShut ? line('M272 150q16 12 32 0M356 150q16 12 32 0', '#2b1a20', 6) : eye(288, 150, 13) + eye(372, 150, 13);

const nose =
  oval(330, 181, 13, 9, '#2b1a20') + line('M330 190V198Q322 208 312 202M330 198Q338 208 348 202', '#2b1a20', 4);

function tailOf({ tail, belly }: Coat, fur: string, wag: number): string {
  if (tail === 'short') return soft(dot(112 + wag * 0.4, 204, 24, fur));
  if (tail === 'thin')
    return thin(line(`M112 236C60 236 ${44 + wag} 190 ${48 + wag} 130Q${52 + wag} 100 ${74 + wag} 92`, fur, 24));
  if (tail === 'curled')
    return soft(
      shape(
        `M146 250C50 290 ${-8 + wag * 0.4} 210 ${14 + wag * 0.6} 110C${26 + wag} 30 ${106 + wag} -4 ${144 + wag} 36C${170 + wag} 76 ${126 + wag} 112 ${100 + wag * 0.8} 96C92 150 112 196 160 206Z`,
        fur,
      ) +
        shape(
          `M110 230C50 220 ${30 + wag * 0.6} 150 ${48 + wag * 0.7} 90C${52 + wag * 0.6} 150 78 200 128 216Z`,
          belly,
        ),
    );
  const tip = `M${10 + wag} 120C${30 + wag} 124 ${52 + wag} 132 ${68 + wag} 142C${62 + wag} 172 ${36 + wag} 184 ${18 + wag} 172Z`;
  return soft(
    shape(`M130 236C80 262 ${14 + wag} 226 ${10 + wag} 120C${50 + wag} 130 112 160 136 206Z`, fur) + shape(tip, belly),
  );
}

/** An animal on four legs, its round face to the viewer; one coat makes a fox, a cat or a bear of it. */
export function beast(coat: Coat): (pose: Pose) => string {
  return ({ beat, does, tint, worn }) => {
    const { belly, legs = 1 } = coat;
    const fur = tint ?? coat.fur;
    const dark = tint ? darker(tint) : coat.dark;
    const sits = does === 'sit';
    const lies = does === 'sleep' || does === 'read';
    const reach = swing[does] ?? 0;
    const still = lies ? 62 + 2 * wave(beat) : 2 * wave(beat);
    const bob = reach ? -Math.abs(wave(beat)) * reach * 0.35 : still;
    const tall = 112 * legs;
    const hip = 366 - tall;
    const step = (late: number) => reach * wave(beat, late);
    const lower = `translate(0 ${bob - (legs - 1) * 90})`;
    const far =
      lies || sits ? '' : thin(leg(168, hip, step(0.5), 30, dark, tall) + leg(292, hip, step(0.25), 30, dark, tall));
    const paws = coat.paws ?? fur;
    const near = sits
      ? thin(line('M150 372h64M236 270V372h8M290 264V372h8', paws, 36))
      : lies
        ? thin(line('M150 372h46M262 374h50', paws, 36))
        : thin(leg(136, hip, step(0), 36, paws, tall) + leg(264, hip, step(0.75), 36, paws, tall));
    const body = soft(
      shape(
        'M104 232C104 184 160 172 226 176C300 178 330 200 326 246C322 292 280 298 216 298C146 298 104 288 104 232Z',
        fur,
      ) + shape('M140 284C190 300 262 300 304 276C290 260 180 262 140 284Z', belly),
    );
    const ears = soft(shape(coat.ears, fur) + group('matrix(-1 0 0 1 660 0)', shape(coat.ears, fur)));
    const head = soft(
      shape(
        'M330 66C388 66 424 108 424 152C424 198 376 228 330 228C284 228 236 198 236 152C236 108 272 66 330 66Z',
        fur,
      ) + (coat.face ?? ''),
    );
    const wag = wave(beat) * (lies ? 2 : 12);
    const trunk = coat.trunk && thin(line(`M330 186Q332 240 ${352 + wag * 0.5} 270Q372 286 388 262`, coat.trunk, 36));
    const nod = `translate(${sits ? -30 : 0} ${sits ? 22 : bob * 0.7 + (lies ? 50 : 0) - (legs - 1) * 90}) rotate(${wave(beat, 0.2) * (lies ? 1 : 2.5)} 330 220)`;
    const mane = coat.mane ? soft(coat.mane) : '';
    // Whoever runs is now on the hind legs, now on the front ones.
    const pitch = does === 'run' ? `rotate(${5 * wave(beat, 0.1)} 216 330)` : '';
    return group(
      pitch,
      group(sits ? 'translate(16 76)' : lower, tailOf(coat, fur, wag)) +
        far +
        group(sits ? 'translate(8 64) rotate(-34 160 290)' : lower, body + (coat.back ?? '')) +
        near +
        group(
          nod,
          mane + ears + head + eyes(does === 'sleep') + (trunk ?? coat.nose ?? nose) + onAnimal(worn, 330, 147),
        ),
    );
  };
}
