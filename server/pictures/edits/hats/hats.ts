import { isColourless } from '../../base/colourless.ts';
import type { Face } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import type { People } from '../../places/frame.ts';
import { Refusal } from '../../refusal.ts';
import { mostTurned, turned } from '../../tools/faces/face.ts';
import { facesOf } from '../painted/added.ts';
import { type Worn, withoutLooseHair } from './above.ts';
import { belowAt, edgeOf } from './below.ts';
import { drawn, type Layer } from './drawn.ts';
import { besideFaces, Fitting, roundOf, upon } from './fit.ts';
import { type Head, headOf } from './head.ts';
import { colourOf, type Kind, kinds } from './kinds.ts';
import { laid, lookOf, shadedBy } from './laid.ts';
import { lightOn } from './light.ts';
import { shadeOf } from './shade.ts';
import type { Wanted } from './wish.ts';
import { wearsHat, wornBy } from './worn.ts';

/** Somebody whose head is bare. */
interface Bare {
  face: Face;
  head: Head;
  /** Where others have their faces. */
  others: Mask;
}

function put({ photo, mask }: People, { face, head, others }: Bare, hair: Mask, index: number, wanted: Wanted) {
  const kind: Kind = kinds[wanted.kind];
  // It hangs where it is seen.
  const aside = head.axes[0][2];
  const side = Math.abs(aside) > 0.12 ? Math.sign(aside) : wanted.turn % 2 ? -1 : 1;
  const fitting = new Fitting(kind, head, photo);
  const { fit, high } = kind.isUpon ? upon(kind, head, photo, hair) : fitting.over(hair, fitting.pushedBack(face));
  const sheets = kind.sheets(kind.isLeaning ? besideFaces(fit, head, others, photo) : fit, high, side);
  const light = lightOn(photo, face);
  const shade = shadeOf(sheets, light);
  const own = colourOf(wanted.colour ?? (kind.colours[(wanted.turn + index) % kind.colours.length] as string));
  const setting = { head, light, shade, round: roundOf(head, photo, mask), isUpon: kind.isUpon === true };
  const layer = drawn(sheets, kind.stuffs(own), setting, photo);
  const edge = layer && edgeOf((at) => (layer.data[at * 4 + 3] as number) - (layer.behind[at] as number), layer, head);
  return edge && { face, head, others, layer, edge, light, shade };
}

/** Takes from a layer what `hidden` says, from 0 to 1. */
function without(
  { data, left, top, width, behind }: Layer,
  hidden: (at: number, x: number, y: number) => number,
): void {
  for (let at = 0; at < behind.length; at++) {
    const kept = 1 - hidden(at, (at % width) + left, Math.floor(at / width) + top);
    if (kept < 1) for (let part = at * 4; part < at * 4 + 4; part++) data[part] = (data[part] as number) * kept;
  }
}

/** Hair and ears hide what lies behind them. */
function tuckBehind({ layer, edge }: Worn, { width }: Photo, solid: Mask, isUpon: boolean): void {
  without(layer, (at, x, y) => {
    const behind = layer.behind[at] as number;
    return behind && Math.min(1, behind * (solid[y * width + x] as number) * (isUpon ? 1 : belowAt(edge, x, y)));
  });
}

/** Puts a hat on each of these heads that hasn't one. */
export async function withHats(people: People, wanted: Wanted): Promise<People> {
  const { photo, mask, faces } = people;
  if (!faces.length) throw new Refusal('Choose a photo with a face in it.');
  const seen = faces.filter((face) => turned(face) < mostTurned);
  if (!seen.length) throw new Refusal('Choose a photo that shows the face from the front.');
  const parts = await wornBy(people);
  const longest = Math.max(photo.width, photo.height);
  const open = seen.filter((face) => !wearsHat(headOf(face, longest), parts.hats, photo));
  const bare = await Promise.all(
    open.map(async (face): Promise<Bare> => {
      const others = faces.filter((other) => other !== face);
      return { face, head: headOf(face, longest), others: await facesOf(others, photo) };
    }),
  );
  if (!bare.length) throw new Refusal('Choose a photo without a hat.');
  // The largest are the nearest, and come last.
  const all = bare.flatMap((one, index) => put(people, one, parts.hair, index, wanted) ?? []).reverse();
  const [first] = all;
  if (!first) throw new Refusal('Choose a photo with a face in it.');
  const isUpon = (kinds[wanted.kind] as Kind).isUpon === true;
  const below = isUpon ? { photo, mask: mask.slice() } : await withoutLooseHair(people, parts.hair, all);
  const made: Photo = { ...photo, data: below.photo.data.slice() };
  const left = below.mask;
  const solid = left.map((value, at) => Math.min(value, (parts.hair[at] as number) + (parts.skin[at] as number)));
  const look = await lookOf(photo, first.face, isColourless(photo) && !wanted.colour);
  for (const one of all) {
    const { head, light, shade, layer, others } = one;
    tuckBehind(one, photo, solid, isUpon);
    if (shade) shadedBy(made, left, others, head, shade, 0.5 + 0.22 * light.harsh);
    // Nobody's face is hidden by a neighbour's hat.
    without(layer, (_at, x, y) => others[y * photo.width + x] as number);
    laid(made, layer, left, head.scale, look);
  }
  return { photo: made, mask: left, faces };
}
