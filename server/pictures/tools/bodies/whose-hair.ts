import { smooth } from '../../../art/kit/color.ts';
import type { Size } from '../../../art/kit/picture.ts';
import type { Face, Point } from '../../base/faces.ts';
import { polygon, rings } from '../../base/mesh.ts';
import { type Area, crop, drawnMask, type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { followEdges } from '../../base/planes.ts';
import { apart, nearest, type Seen, seen, typical } from '../../base/seen.ts';
import { outlineIn } from '../../edits/outline.ts';
import { Refusal } from '../../order.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { tallOf } from '../faces/face.ts';
import { joined } from '../joined.ts';
import { likeSkin, skinsOf } from './usual.ts';

/** Heads smaller than this share of the largest are those of passers-by. */
const least = 0.4;
/** Pixels of the longer side: where hair is, and how fine its edges are. */
const [coarse, fine] = [300, 900];

/** Somebody of a photo, cut out of it, with their hair. */
interface Head {
  photo: Photo;
  face: Face;
  hair: Mask;
  area: Area;
}

/** A head with all the hair that may hang from it. */
function areaOf(face: Face, { width, height }: Size): Area {
  const [tall, middle] = [tallOf(face), (face.left + face.right) / 2];
  const left = Math.floor(Math.max(0, middle - tall * 1.7));
  const top = Math.floor(Math.max(0, face.top - tall));
  const right = Math.floor(Math.min(width, middle + tall * 1.7));
  return { left, top, width: right - left, height: Math.floor(Math.min(height, face.bottom + tall * 2.2)) - top };
}

const within = (face: Face, { left, top }: Area, scale = 1): Face => ({
  ...face,
  points: face.points.map(([x, y, z]): Point => [(x - left) * scale, (y - top) * scale, z * scale]),
  left: (face.left - left) * scale,
  right: (face.right - left) * scale,
  top: (face.top - top) * scale,
  bottom: (face.bottom - top) * scale,
});

type Place = [aside: number, down: number];

/**
 * Where a place is, in heights of a face: aside and down from its middle. Heads may be tilted, hair hangs down all the same.
 * Of a head that is turned, one side reaches farther back; there, lengths count less.
 */
function seenFrom({ left, right, top, bottom, roll, points }: Face, x: number, y: number): Place {
  const [tall, middle] = [bottom - top, (left + right) / 2];
  const back = (middle - (points[4] as Point)[0]) / tall;
  const [far, v] = [(x - middle) / tall, (y - (top + bottom) / 2) / tall];
  const beyond = far * back > 0 ? Math.max(0, Math.abs(far) - 0.35) : 0;
  const u = Math.sign(far) * (Math.abs(far) - beyond + beyond / (1 + 3 * Math.abs(back)));
  if (v > 0.5) return [u, v];
  return [u * Math.cos(roll) + v * Math.sin(roll), v * Math.cos(roll) - u * Math.sin(roll)];
}

/** How likely hair is at a place outside of the face. Its colours are learned where it surely is: above the forehead. */
function usual([across, down]: Place): number {
  const aside = Math.abs(across);
  const over = (0.6 + 0.35 * smooth(0.42, 0.3, aside)) * smooth(-0.22, -0.42, down);
  const beside = 0.62 * smooth(0.3, 0.4, aside) * smooth(0.85, 0.6, aside) * smooth(0.3, 0, down);
  const hangs = 0.36 * smooth(0.3, 0.42, aside) * smooth(1.1, 0.8, aside) * smooth(2.2, 0.5, down);
  return Math.max(over * smooth(1.25, 1, Math.hypot(aside, down)), beside, hangs);
}

/** How far a place is from a head, and from the body below it. */
const fromHead = ([aside, down]: Place) => Math.hypot(aside * 1.25, down > 0 ? down * 1.3 : down);
const fromBody = ([aside, down]: Place) => Math.hypot(aside, down > 0 ? down * 0.4 : down);

/** Whether it belongs to another one rather: close to a head it's the head's. */
const isOthers = (own: Place, other: Place): boolean =>
  fromHead(other) < fromHead(own) || (fromHead(own) > 0.85 && fromBody(other) < fromBody(own));

/** The first of the faces is whose hair is looked for. */
async function hairOf(photo: Photo, people: Mask, faces: readonly [Face, ...Face[]]): Promise<Mask> {
  const { width: w } = photo;
  const [face, ...others] = faces;
  const [inside, faced] = (await Promise.all(
    [[face], faces].map((some) =>
      drawnMask(some.map((one) => `<polygon points="${polygon(one, rings.oval)}"/>`).join(''), photo),
    ),
  )) as [Mask, Mask];
  const skins = skinsOf(photo, face);
  const bare = people.map((cover, at) => {
    const colour = seen(photo.data, at * 3);
    return cover < 0.05 ? 0 : Math.max(...skins.map((skin) => likeSkin(skin, colour)));
  });
  const places = Array.from(people, (_, at) => seenFrom(face, at % w, Math.floor(at / w)));
  const crown = [...places.keys()].filter(
    (at) =>
      (people[at] as number) > 0.8 && Math.hypot(...(places[at] as Place)) < 0.95 && (places[at] as Place)[1] < -0.6,
  );
  const isBald = crown.filter((at) => (bare[at] as number) > 0.5).length > crown.length * 0.55;
  const beside = people.slice();
  const isOwn = new Uint8Array(people.length);
  const room = people.map((cover, at) => {
    const place = places[at] as Place;
    const [x, y] = [at % w, Math.floor(at / w)];
    if (cover < 0.05) return 0;
    const theirs = others.map((other) => seenFrom(other, x, y));
    // Somebody else's hair may well have the same colour.
    if (theirs.some((other) => usual(other) > 0.3)) beside[at] = 0;
    if (theirs.some((other) => isOthers(place, other))) return 0;
    isOwn[at] = 1;
    const fringe = 0.2 * smooth(-0.2, -0.4, place[1]) * (inside[at] as number);
    const likely = Math.max(fringe, usual(place) * (1 - (faced[at] as number)));
    // High foreheads and bald heads have no hair, nor have ears and hands; but fair hair that shines isn't skin.
    const skin = (bare[at] as number) * (isBald ? 1 : smooth(-0.7, -0.55, place[1]));
    return cover * likely * (1 - 0.95 * skin);
  });
  const found = await outlineIn(photo, room, beside);
  const sure = [...found.keys()].filter((at) => (found[at] as number) > 0.5 && (room[at] as number) > 0.55);
  const colourAt = (at: number) => seen(photo.data, at * 3);
  const lights = sure.map((at) => colourAt(at)[0]).sort((a, b) => a - b);
  const middle = lights[lights.length >> 1] as number;
  const locks = typical(
    sure.map(colourAt).filter(([light]) => Math.abs(light - middle) < 0.2),
    6,
  );
  const unlike = (colour: Seen, among: readonly Seen[]) => apart(colour, among[nearest(colour, among)] ?? [9, 9, 9]);
  // A neighbour's shirt may be as likely as hair that hangs down, but hardly has its colour.
  const hair = found.map((value, at) => (value < 0.02 ? 0 : value * smooth(0.24, 0.14, unlike(colourAt(at), locks))));
  const chest = [...places.keys()].filter((at) => {
    const [aside, down] = places[at] as Place;
    const isDressed = (people[at] as number) > 0.8 && (bare[at] as number) < 0.5;
    return isOwn[at] && isDressed && Math.abs(aside) < 0.5 && down > 1 && down < 2.2;
  });
  const worn = chest.map(colourAt).filter((colour) => unlike(colour, locks) > 0.1);
  // Over clothes of another colour, long hair can be followed down to its ends.
  if (worn.length > chest.length * 0.4) {
    const rest = [...typical(worn, 5), ...skins];
    for (const [at, [aside, down]] of places.entries()) {
      // Where a beard may be, and the shadow below a chin, no hair hangs.
      if (!isOwn[at] || down < 0.4 || Math.abs(aside) > 1.2 || Math.abs(aside) < smooth(1, 0.7, down) * 0.4) continue;
      const colour = colourAt(at);
      const off = unlike(colour, locks);
      if (off < 0.09 && unlike(colour, rest) > off + 0.04) hair[at] = people[at] as number;
    }
  }
  const isGrown = joined(hair, (at) => (hair[at] as number) > 0.5 && (room[at] as number) > 0.55, w);
  return hair.map((value, at) => value * (isGrown[at] as number));
}

/** Everybody's hair, each looked at from as close by as that of somebody alone. */
export async function headsIn(user: UserPhoto, longest: number): Promise<Head[]> {
  const [photo, faces, people] = [await user.at(longest), await user.faces(longest), await user.people(longest)];
  const [first] = faces;
  if (!first) throw new Refusal('There is no face in the photo.');
  if (!people) throw new Refusal('There is nobody in the photo.');
  const heads = faces.filter((face) => tallOf(face) > tallOf(first) * least);
  return Promise.all(
    heads.map(async (face) => {
      const area = areaOf(face, photo);
      const near = await crop(photo, area);
      const outline = new Float32Array(area.width * area.height);
      for (let y = 0; y < area.height; y++) {
        const from = (area.top + y) * photo.width + area.left;
        outline.set(people.subarray(from, from + area.width), y * area.width);
      }
      const sized = async (most: number) => {
        const scale = Math.min(1, most / Math.max(area.width, area.height));
        return { scale, photo: await resize(near, area.width * scale, area.height * scale) };
      };
      const [small, middle] = [await sized(coarse), await sized(fine)];
      const others = heads.filter((other) => other !== face);
      const found = await hairOf(small.photo, await resizeMask(outline, area, small.photo.width, small.photo.height), [
        within(face, area, small.scale),
        ...others.map((other) => within(other, area, small.scale)),
      ]);
      const { width, height } = middle.photo;
      const edged = followEdges(
        middle.photo,
        await resizeMask(found, small.photo, width, height),
        (tallOf(face) * middle.scale) / 20,
        1e-4,
      );
      const hair = await resizeMask(
        edged.map((value) => smooth(0.25, 0.75, value)),
        middle.photo,
        area.width,
        area.height,
      );
      return {
        photo: near,
        face: within(face, area),
        hair: hair.map((value, at) => Math.min(value, outline[at] as number)),
        area,
      };
    }),
  );
}
