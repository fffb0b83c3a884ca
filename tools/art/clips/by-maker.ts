import { join } from 'node:path';
import sharp from 'sharp';
import { color } from '../../../server/art/kit/color.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { daylight, type Person } from '../../../server/art/people/person.ts';
import { makeClip } from '../../../server/clips/clip-maker.ts';
import type { Way } from '../../../server/clips/ways.ts';
import { viewed } from '../../../server/pictures/places/views.ts';
import { type Draw, type Pose, portrait } from '../covers/compose.ts';
import { convert, inPassingFolder } from './convert.ts';

/** Of a window on the page for two photos. */
const half: Size = { width: 829, height: 1024 };

interface Sitter {
  person: Person;
  pose: Pose;
  place?: Draw;
}

const wall = (tint: string) => (size: Size) => Picture.paint(size, () => color(tint, 0.8));

async function photo({ person, pose, place = wall('#b8c4cc') }: Sitter): Promise<Buffer> {
  const picture = await portrait(half, await place(half), { person, pose, light: daylight });
  return picture.toSharp().removeAlpha().png().toBuffer();
}

async function sideBySide(left: Sitter, right: Sitter, target: string): Promise<void> {
  const sheet = { create: { width: half.width * 2, height: half.height, channels: 3 as const, background: '#000' } };
  const photos = [
    { input: await photo(left), left: 0, top: 0 },
    { input: await photo(right), left: half.width, top: 0 },
  ];
  await sharp(sheet).composite(photos).jpeg({ quality: 95 }).toFile(target);
}

interface MadeCover {
  way: Way;
  /** Two photos, or one of our own films. */
  from: readonly [Sitter, Sitter] | string;
  sentence?: string;
  /** The second that the still shows. */
  still: number;
}

const pose: Pose = { x: 0.5, y: 0.3, head: 0.27 };
const rosa: Person = { look: cast.rosa, outfit: 'shirt', colors: ['#3f7f8a'], lean: 2 };
const sam: Person = { look: cast.sam, outfit: 'sweater', colors: ['#d8a23a'], lean: -2, mirrored: true };
const boy: Person = { look: { ...cast.leo, hair: 4 }, outfit: 'shirt', colors: ['#e8553a'], build: 0.62 };
const man: Person = { look: cast.leo, outfit: 'coat', colors: ['#33465e', '#e8dcc8'], build: 1 };

/** Covers that show what the backend makes, since it has made them. */
export const madeCovers: Record<string, MadeCover> = {
  closer: {
    way: { kind: 'hug' },
    from: [
      { person: { ...rosa, look: cast.nia }, pose },
      { person: sam, pose },
    ],
    still: 2.8,
  },
  'side-by-side': {
    way: { kind: 'together' },
    from: [
      { person: { ...rosa, look: cast.noor, colors: ['#b8435e'] }, pose },
      { person: { ...sam, look: cast.tom, colors: ['#4a6a9a'] }, pose },
    ],
    sentence: 'mountains at sunset',
    still: 1,
  },
  'then-and-now': {
    way: { kind: 'change' },
    from: [
      {
        person: boy,
        pose: { x: 0.5, y: 0.46, head: 0.4 },
        place: (size) => viewed({ view: 'meadow-dusk-2-near' }, size, false),
      },
      { person: man, pose: { x: 0.5, y: 0.4, head: 0.42 }, place: wall('#8a94a4') },
    ],
    still: 0.4,
  },
  'pencil-film': { way: { kind: 'drawn', style: 'pencil' }, from: 'clips/living-photo.mp4', still: 1 },
  'comic-film': { way: { kind: 'drawn', style: 'comic' }, from: 'clips/cloud-flight.mp4', still: 1 },
  'neon-film': { way: { kind: 'drawn', style: 'neon' }, from: 'clips/night-drive.mp4', still: 1 },
};

/** Has a cover made as a user's clip is, and brings it into the size of covers. */
export const shootMade = (cover: MadeCover, { width, height }: Size, media: string, name: string): Promise<void> =>
  inPassingFolder(async (folder) => {
    const { way, from, sentence = '', still } = cover;
    const clip = join(folder, 'clip.mp4');
    const order = { target: clip, way, sentence, seconds: 3.5 };
    if (typeof from === 'string') await makeClip({ ...order, video: join(media, from) });
    else {
      const picture = join(folder, 'pair.jpg');
      await sideBySide(...from, picture);
      await makeClip({ ...order, picture, isPair: true, seconds: 4 });
    }
    const fit = `-vf scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height}`;
    const target = join(media, `clips/${name}`);
    const encoding = '-c:v libx264 -preset slow -crf 25 -c:a aac -b:a 72k -movflags +faststart';
    await convert(clip, `${target}.mp4`, `${fit} ${encoding}`);
    const first = join(folder, 'still.png');
    await convert(clip, first, `-ss ${still} ${fit} -frames:v 1`);
    await sharp(first).webp({ quality: 84, effort: 5 }).toFile(`${target}.webp`);
  });
