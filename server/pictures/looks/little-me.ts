import { blurPlane } from '../../art/kit/blur.ts';
import { color } from '../../art/kit/color.ts';
import { embed } from '../../art/kit/effects.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { type ReliefLight, relief } from '../../art/kit/relief.ts';
import { cloudSea } from '../../art/scenes/places.ts';
import { fromArt, type Photo } from '../base/photo.ts';
import { backdrop } from '../places/backdrop.ts';
import { laid, type People } from '../places/frame.ts';
import { at, staged, type Turn } from '../places/in-place.ts';
import { relit } from '../places/light.ts';
import { openPlace, placeOf } from '../places/said.ts';
import { type Scene, takeTo } from '../places/set-before.ts';
import { closeUpAddress } from './close-up.ts';

/** Something to sit in. It is drawn around 0, 0, where the people look out; a picture is at least 640 by 960 units. */
interface Seat {
  scene: Scene;
  /** Where 0, 0 lies, as a share of the picture's height. */
  y: number;
  /** The room for their shoulders. */
  wide: number;
  /** How far below 0 they end, behind what stands before them. */
  deep?: number;
  /** What lies under it, behind them and before them, from far to near; each piece is lit as one solid thing. */
  back: string[];
  front: string[];
  /** Drawn last and flat, such as glass. */
  over?: string;
}

const cup: Seat = {
  scene: { ...placeOf({ place: 'cafe', hour: 'day' }), soft: 0.02 },
  y: 0.62,
  wide: 270,
  back: [
    '<rect x="-900" y="205" width="1800" height="700" fill="#a8683c"/>',
    '<ellipse cy="252" rx="260" ry="38" fill="#f4efe6"/>',
    '<path d="M170 50C262 30 262 170 140 172" fill="none" stroke="#f4efe6" stroke-width="30"/>',
    '<path d="M-186 0C-182 140 -130 230 -66 250H66C130 230 182 140 186 0Z" fill="#f8f4ec"/>',
    '<ellipse rx="186" ry="34" fill="#fffdf8"/>',
    '<ellipse cy="2" rx="168" ry="27" fill="#4a2614"/>',
  ],
  front: [
    '<path d="M-168 2A168 27 0 0 0 168 2C150 14 -150 14 -168 2Z" fill="#4a2614"/><path d="M-186 0A186 34 0 0 0 186 0C182 140 130 230 66 250H-66C-130 230 -182 140 -186 0Z" fill="#f8f4ec"/>',
  ],
};

const boat: Seat = {
  scene: openPlace({ place: 'lake', hour: 'day' }),
  y: 0.68,
  wide: 250,
  deep: 44,
  back: [
    '<path d="M-120 40L0 -190L120 40Z" fill="#e9edf4"/>',
    '<path d="M-250 -50L0 -6L250 -50L150 60H-150Z" fill="#c9d2e0"/>',
  ],
  front: ['<path d="M-250 -50L0 34V132H-158Z" fill="#fbfcff"/>', '<path d="M250 -50L0 34V132H158Z" fill="#eef2f9"/>'],
  over: '<ellipse cy="134" rx="190" ry="9" fill="#0a2a4a" fill-opacity=".3"/><path d="M-210 140Q-100 128 0 140T210 140" stroke="#fff" stroke-opacity=".6" stroke-width="3" fill="none"/>',
};

const balloon: Seat = {
  scene: {
    name: 'above-all',
    paint: (size) => cloudSea(size, { seed: 2, horizon: 0.66, sun: { across: 0.24, up: 0.16 } }),
    light: { key: [1.1, 0.84, 0.7], from: [0.6, -0.4, 0.6], around: [0.46, 0.42, 0.52] },
  },
  y: 0.78,
  wide: 190,
  back: [
    '<path d="M-190 -380L-104 4M190 -380L104 4M-70 -330L-60 4M70 -330L60 4" stroke="#7a5636" stroke-width="5" fill="none"/>',
    '<path d="M0 -720C190 -720 270 -600 252 -480C236 -390 150 -330 96 -300H-96C-150 -330 -236 -390 -252 -480C-270 -600 -190 -720 0 -720Z" fill="#f4efe2"/><path d="M0 -720C-60 -640 -76 -440 -34 -300H34C76 -440 60 -640 0 -720ZM-60 -712C-200 -660 -214 -440 -96 -300C-120 -300 -236 -390 -252 -480C-270 -600 -190 -700 -60 -712ZM60 -712C200 -660 214 -440 96 -300C120 -300 236 -390 252 -480C270 -600 190 -700 60 -712Z" fill="#e2553f"/>',
    '<ellipse rx="116" ry="17" fill="#4a2e18"/>',
  ],
  front: [
    `<path d="M-118 0A118 17 0 0 0 118 0L100 128Q0 146 -100 128Z" fill="#b87a42"/><path d="M-112 46Q0 66 112 46M-106 86Q0 104 106 86" stroke="#8a5428" stroke-width="7" fill="none"/>`,
    '<path d="M-120 0A120 18 0 0 0 120 0" stroke="#d89a5a" stroke-width="15" fill="none" stroke-linecap="round"/>',
  ],
};

const random = seeded(6);
const flakes = Array.from({ length: 46 }, () => {
  const [turn, far] = [random() * 2 * Math.PI, 236 * Math.sqrt(random())];
  const [x, y] = [Math.cos(turn) * far, Math.sin(turn) * far - 110];
  return `<circle cx="${x}" cy="${y}" r="${1.5 + 3 * random()}" fill="#fff" fill-opacity=".9"/>`;
}).join('');

const globe: Seat = {
  scene: { ...placeOf({ place: 'library', hour: 'night' }), soft: 0.022 },
  y: 0.6,
  wide: 300,
  back: [
    '<rect x="-900" y="215" width="1800" height="700" fill="#7a4a2c"/>',
    '<circle cy="-110" r="262" fill="#3a5a8a"/>',
    '<path d="M-190 30L-150 -130L-108 30ZM-178 -40L-150 -170L-120 -40ZM126 30L168 -100L206 30ZM140 -30L168 -140L196 -30Z" fill="#3f7a5a"/>',
  ],
  front: [
    '<path d="M-250 -30C-130 24 130 24 250 -30A262 262 0 0 1 130 118H-130A262 262 0 0 1 -250 -30Z" fill="#f6f9ff"/>',
    '<path d="M-176 108H176L214 236Q0 262 -214 236Z" fill="#9a3a2c"/>',
  ],
  over: `${flakes}<defs><radialGradient id="globe"><stop offset=".72" stop-color="#dff0ff" stop-opacity="0"/><stop offset=".95" stop-color="#dff0ff" stop-opacity=".34"/><stop offset="1" stop-color="#fff" stop-opacity=".85"/></radialGradient></defs><circle cy="-110" r="263" fill="url(#globe)"/><path d="M-206 -170C-190 -262 -120 -318 -40 -334C-110 -290 -150 -230 -164 -160C-170 -140 -208 -140 -206 -170Z" fill="#fff" fill-opacity=".55"/>`,
};

/** How far down somebody is shown: their shoulders, in heights of the face below the chin. */
const shown = 0.62;

/** People up to their shoulders, as wide as their seat. */
async function seated(people: People, size: Size, seat: Seat, unit: number): Promise<People> {
  const { deep = 26 } = seat;
  const { photo, mask, faces } = people;
  const wanted = Math.max(...faces.map(({ top, bottom }) => bottom + (bottom - top) * shown));
  const end = Math.min(photo.height - 1, wanted);
  const row = Math.round(end);
  const across = mask.subarray(row * photo.width, (row + 1) * photo.width);
  const [first, last] = [across.findIndex((value) => value > 0.5), across.findLastIndex((value) => value > 0.5)];
  const [left, right] = [Math.min(...faces.map((face) => face.left)), Math.max(...faces.map((face) => face.right))];
  // Arms that reach out stay in the seat.
  const wide = Math.min(last - first, (right - left) * 2.1);
  const high = end - Math.min(...faces.map(({ top, bottom }) => top - (bottom - top) * 0.6));
  const scale = Math.min((seat.wide * unit) / wide, (seat.wide * 1.12 * unit) / high);
  const middle = (left + right) / 2;
  const y = seat.y * size.height + deep * unit - end * scale;
  const small = await laid(people, size, { scale, x: size.width / 2 - middle * scale, y });
  const [low, reach] = [seat.y * size.height + deep * unit, (seat.wide / 2) * 1.04 * unit];
  const isShown = (at: number) => {
    const [aside, down] = [Math.abs((at % size.width) - size.width / 2), Math.floor(at / size.width)];
    return down < low && (aside < reach || down < low - 60 * unit);
  };
  return { ...small, mask: small.mask.map((cover, at) => (isShown(at) ? cover : 0)) };
}

/** A seat, and who sits in it: people, or something else that is drawn for it. */
async function little({ width, height }: Size, seat: Seat, sitting: People | string): Promise<Photo> {
  const size = { width, height };
  const unit = Math.min(size.height / 960, size.width / 640);
  const { light } = seat.scene;
  const lamp: ReliefLight = { key: light.key, from: [-0.5, -0.6, 0.6], ambient: light.around };
  const put = (drawn: string) =>
    `<g transform="translate(${size.width / 2} ${seat.y * size.height}) scale(${unit})">${drawn}</g>`;
  const picture = await backdrop(seat.scene, size);
  const lay = async (pieces: string[]) => {
    for (const piece of pieces) {
      const solid = await relief(put(piece), size, lamp, { depth: 0.8, grain: 0.03 });
      const shadow = new Picture(size.width, size.height);
      const soft = blurPlane(solid.coverage(), size.width, size.height, 9 * unit);
      for (let at = 0; at < soft.length; at++) shadow.data[at * 4 + 3] = 0.22 * (soft[at] as number);
      picture.over(shadow).over(solid);
    }
  };
  await lay(seat.back);
  if (typeof sitting === 'string') picture.over(await Picture.fromSvg(put(sitting), size));
  else embed(picture, relit(await seated(sitting, size, seat, unit), light), 0.1);
  await lay(seat.front);
  if (seat.over) picture.over(await Picture.fromSvg(put(seat.over), size));
  return fromArt(finish(picture, { bloom: 0.25, exposure: 1.05, shadows: color('#140c1c', 0.4) }));
}

const seats = [cup, balloon, boat, globe] as const;
/** So many have room in a seat. */
const most = 2;

/** Where nobody can be taken out of a photo, all of it is in the snow globe. */
async function inGlobe({ photo, turn }: Turn, size: Size): Promise<Photo> {
  const shown = await closeUpAddress(photo, { closer: 0.8 });
  const image = `<image x="-262" y="-372" width="524" height="524" href="${shown}"/>`;
  const rooms = [
    placeOf({ place: 'library', hour: 'night' }),
    placeOf({ place: 'cafe', hour: 'day' }),
    placeOf({ place: 'cafe', hour: 'night' }),
    placeOf({ place: 'library', hour: 'day' }),
  ] as const;
  const scene = { ...at({ turn }, rooms), soft: 0.022 };
  return little(
    size,
    { ...globe, scene },
    `<clipPath id="ball"><circle cy="-110" r="261"/></clipPath><g clip-path="url(#ball)">${image}</g>`,
  );
}

/** Whose head a side of the photo cuts would be sliced from top to bottom. */
const isCut = ({ photo: { width: w }, mask, faces }: People) =>
  faces.some(({ top, bottom }) => {
    for (let y = Math.max(0, Math.round(top - (bottom - top) * 0.3)); y < bottom; y++)
      if ((mask[y * w + 2] ?? 0) > 0.5 || (mask[y * w + w - 3] ?? 0) > 0.5) return true;
    return false;
  });

/** Somebody as small as a finger, in a big world. */
export const littleMe = staged({
  people: (people, turn) =>
    people.faces.length > most || isCut(people)
      ? inGlobe(turn, people.photo)
      : little(people.photo, at(turn, seats), people),
  atHome: ({ photo }, turn) => inGlobe(turn, photo),
  whole: (photo, turn, hasPeople) => (hasPeople ? takeTo(photo, at(turn, seats).scene, false) : inGlobe(turn, photo)),
});
