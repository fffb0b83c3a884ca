import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { type Face, findFaces, placedFace } from './base/faces.ts';
import { foregroundOf, frontOdds } from './base/foreground.ts';
import { lookAtHeads } from './base/heads.ts';
import { lookClosely, outlinePeople, type Sight } from './base/people.ts';
import { crop, type Mask, type Photo, readPhoto, resizeMask, toSharp } from './base/photo.ts';
import { findPose, type Pose } from './base/pose.ts';
import { lookAtPeople } from './base/voted.ts';
import { isKept, kept, shared } from './kept.ts';
import type { People } from './places/frame.ts';
import { Refusal } from './refusal.ts';
import { inTone } from './tools/bodies/skin-tone.ts';

const hashOf = (bytes: Buffer) => createHash('sha1').update(bytes).digest('hex');

/** Under this name people's outline is kept. */
const outline = 'people-47';
const front = 'foreground-2';
/** The size at which a photo is looked at. */
const viewed = 1024;
/** Pixels a side below which there is nothing to see. */
const smallest = 8;

/**
 * A photo as the user has sent it, with what can be seen in it. Each is found when it is first asked for, once for all
 * pictures. Photo, faces and outlines belong to all of them: change copies only. What is found is given in the pixels of
 * `at(longest)`.
 */
export class UserPhoto {
  readonly #copies = new Map<number, Promise<Photo>>();
  /** What is known without being kept on the disk. */
  #found = new Map<string, Promise<unknown>>();

  private constructor(
    private readonly bytes: Buffer,
    private readonly hash: string,
    /** The photo as it came, where this one has got another skin tone. */
    private readonly plain?: UserPhoto,
    private readonly tone = 0,
  ) {}

  static async open(file: string): Promise<UserPhoto> {
    const bytes = await readFile(file).catch(() => {
      throw new Refusal('Choose the photo again.');
    });
    return UserPhoto.from(bytes);
  }

  /** Without `isKept`, what is found in it is forgotten with it. */
  static from(bytes: Buffer, isKept = true): UserPhoto {
    return new UserPhoto(bytes, isKept ? hashOf(bytes) : '');
  }

  /**
   * A picture that was just made of people, for a look that takes photos. What is found in it is only kept on the disk if more
   * pictures are to be made of it. `isAlone` says that the photo is of nothing else.
   */
  static async of({ photo, mask, faces }: People, isKept = false, isAlone = false): Promise<UserPhoto> {
    const bytes = await toSharp(photo).png({ compressionLevel: 1 }).toBuffer();
    // One photo may come with several outlines, and what is found depends on them.
    const outlined = Buffer.concat([bytes, Buffer.from(mask.buffer, mask.byteOffset, mask.byteLength)]);
    const one = new UserPhoto(bytes, isKept ? hashOf(outlined) : '');
    one.#found.set('faces', Promise.resolve(faces)).set(outline, Promise.resolve(mask));
    if (isAlone) one.#found.set(front, Promise.resolve(mask));
    return one;
  }

  /** The same photo with lighter or darker skin: a place in the app's row of tones. */
  withSkin(tone: number): UserPhoto {
    return new UserPhoto(this.bytes, this.hash, this, tone);
  }

  /** The left and the right half, where two photos came as one. */
  async halves(longest = viewed): Promise<[UserPhoto, UserPhoto]> {
    const whole = await this.at(longest);
    const width = Math.floor(whole.width / 2);
    const half = async (left: number) => {
      const bytes = await toSharp(await crop(whole, { left, top: 0, width, height: whole.height }))
        .png()
        .toBuffer();
      return UserPhoto.from(bytes);
    };
    return [await half(0), await half(whole.width - width)];
  }

  /** Upright, at most `longest` pixels long and never larger than it is. */
  at(longest = viewed): Promise<Photo> {
    const copy = this.#copies.get(longest) ?? this.#read(longest);
    this.#copies.set(longest, copy);
    return copy;
  }

  /** The largest first. */
  async faces(longest = viewed): Promise<Face[]> {
    const found = await this.find('faces-4', async () => findFaces(await (this.plain ?? this).at()));
    const scale = await this.#scaleTo(longest);
    return scale === 1 ? found : found.map((face) => placedFace(face, scale));
  }

  /** People with their hair, or nothing where no face is. */
  async people(longest = viewed): Promise<Mask | undefined> {
    const found = await this.find(outline, async () =>
      outlinePeople(await (this.plain ?? this).at(), await this.faces(), this.#sight),
    );
    const [small, wanted] = [await this.at(), await this.at(longest)];
    return found && small.width !== wanted.width ? resizeMask(found, small, wanted.width, wanted.height) : found;
  }

  /** Finds out some of what `people` needs, while other processes are at the rest. */
  async helpWithPeople(...looks: (keyof Sight)[]): Promise<void> {
    if ((await isKept(`${this.hash}-${outline}`)) || !(await this.faces()).length) return;
    for (const look of looks) await this.#sight[look]();
  }

  readonly #sight: Sight = {
    foreground: () => this.foreground(),
    looks: () => this.#look('looks', lookAtPeople),
    heads: () => this.#look('heads', lookAtHeads),
    closely: () => this.#look('closely', async (photo, faces) => lookClosely(photo, faces, await this.#sight.looks())),
  };

  #look<T>(name: string, work: (photo: Photo, faces: readonly Face[]) => Promise<T>): Promise<T> {
    return this.share(name, async () => work(await (this.plain ?? this).at(), await this.faces()));
  }

  /** What the photo is of, whatever that is. */
  foreground(): Promise<Mask> {
    return this.find(front, async () =>
      foregroundOf(await (this.plain ?? this).at(), (isMirrored) => this.#frontOdds(isMirrored)),
    );
  }

  /** Takes the second of the two looks that `foreground` needs, while another process is at the first. */
  async helpWithForeground(): Promise<void> {
    if (!(await isKept(`${this.hash}-${front}`))) await this.#frontOdds(true);
  }

  #frontOdds(isMirrored: boolean): Promise<Mask> {
    return this.share(`front-${isMirrored ? 2 : 1}`, async () =>
      frontOdds(await (this.plain ?? this).at(), isMirrored),
    );
  }

  /** The joints of one body. */
  async pose(longest = viewed): Promise<Pose> {
    const found = await this.find('pose', async () => findPose(await (this.plain ?? this).at()));
    const scale = await this.#scaleTo(longest);
    const joints = Object.entries(found).map(([name, { x, y, score }]) => [
      name,
      { x: x * scale, y: y * scale, score },
    ]);
    return Object.fromEntries(joints);
  }

  /** Finds out something more about the photo, once for all pictures. Whoever changes how it is done changes the name. */
  find<T>(name: string, work: () => Promise<T>): Promise<T> {
    const known = this.#found.get(name) as Promise<T> | undefined;
    if (known !== undefined) return known;
    if (this.hash) return kept(`${this.hash}-${name}`, work);
    const found = work();
    this.#found.set(name, found);
    return found;
  }

  /** The same for as long as pictures are being made of the photo, and for each skin tone. */
  share<T>(name: string, work: () => Promise<T>): Promise<T> {
    return this.hash ? shared(`${this.hash}-${this.tone}-${name}`, work) : this.find(name, work);
  }

  async #read(longest: number): Promise<Photo> {
    if (this.plain) {
      const [photo, people] = [await this.plain.at(longest), await this.plain.people(longest)];
      return people ? inTone(photo, people, await this.plain.faces(longest), this.tone) : photo;
    }
    const photo = await readPhoto(this.bytes, longest).catch(() => {
      throw new Refusal("This photo can't be read. Choose another one.");
    });
    if (Math.min(photo.width, photo.height) < smallest) throw new Refusal('Choose a larger photo.');
    return photo;
  }

  async #scaleTo(longest: number): Promise<number> {
    return (await this.at(longest)).width / (await this.at()).width;
  }
}
