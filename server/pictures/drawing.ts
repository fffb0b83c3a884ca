import { randomInt, randomUUID } from 'node:crypto';
import { access } from 'node:fs/promises';
import { join } from 'node:path';
import type { JobState } from '../jobs.ts';
import { picturesFolder } from '../storage.ts';
import type { Making } from './making.ts';
import type { PictureOrder, Wishes } from './order.ts';
import { giveUp, inLineBefore, makePictures, places } from './studio.ts';

/** A picture that lies with the backend. */
export interface StoredPicture {
  /** Its address below "/media/". */
  path: string;
  file(): Promise<string>;
}

/** What a draw is asked for. */
export interface DrawPlan {
  /** The row in `recipes.ts`. */
  recipe: string;
  photos: StoredPicture[];
  mask?: StoredPicture | undefined;
  garment?: StoredPicture | undefined;
  /** What each picture should be like. */
  wishes: Wishes[];
}

/** The pictures of one draw on their way. It keeps what each was made from, so that any can be made again. */
export class Drawing {
  readonly #name = randomUUID();
  #makings: Making[] = [];

  constructor(
    readonly plan: DrawPlan,
    private readonly firstVariant = 0,
    private readonly seed = randomInt(2 ** 31),
  ) {}

  /** One of its pictures in twice the size, drawn again from the same values. */
  enlarged(place: number): Drawing {
    const wishes = { ...(this.plan.wishes[place] as Wishes), larger: 2 };
    return new Drawing({ ...this.plan, wishes: [wishes] }, this.firstVariant + place, this.seed + place);
  }

  /** Ends when all pictures are there, or with the first that can't be made. */
  async run(): Promise<void> {
    this.#makings = makePictures(await this.#orders());
    try {
      await Promise.all(this.#makings.map(({ done }) => done));
    } catch (error) {
      giveUp(this.#makings);
      throw error;
    }
  }

  /** Sees whether all that it needs has been uploaded. */
  async check(): Promise<void> {
    for (const photo of this.plan.photos) await access(await photo.file());
  }

  /** What can be shown so far; nothing is handed out before what comes before it. */
  get finished(): StoredPicture[] {
    const open = this.#makings.findIndex(({ isDone }) => !isDone);
    const count = open < 0 ? this.#makings.length : open;
    return this.plan.wishes.slice(0, count).map((_, place) => this.#pictureAt(place));
  }

  get state(): JobState {
    const makings = this.#makings;
    const hasBegun = makings.some((making) => making.hasBegun);
    const secondsLeft = makings.reduce((sum, making) => sum + making.secondsLeft, 0) / Math.min(makings.length, places);
    const share = makings.reduce((sum, making) => sum + making.share, 0) / makings.length;
    return {
      draw_status: hasBegun ? 'RENDERING' : 'WAITING',
      progress: {
        process: hasBegun ? Math.min(0.99, share) : 0,
        in_line: hasBegun || !makings[0] ? 0 : inLineBefore(makings[0]),
        time_left_in_seconds: Math.ceil(secondsLeft || 1),
      },
    };
  }

  #pictureAt(place: number): StoredPicture {
    const name = `${this.#name}-${place}.jpg`;
    return { path: `pictures/${name}`, file: async () => join(await picturesFolder(), name) };
  }

  #orders(): Promise<PictureOrder[]> {
    const { recipe, photos, mask, garment, wishes } = this.plan;
    return Promise.all(
      wishes.map(async (wish, place) => ({
        recipe,
        target: await this.#pictureAt(place).file(),
        photos: await Promise.all(photos.map((photo) => photo.file())),
        mask: await mask?.file(),
        garment: await garment?.file(),
        wishes: wish,
        place,
        variant: this.firstVariant + place,
        seed: this.seed + place,
      })),
    );
  }
}
