import { access } from 'node:fs/promises';
import { join } from 'node:path';
import type { JobState } from '../../jobs.ts';
import { picturesFolder } from '../../storage.ts';
import type { StoredPicture } from '../drawing.ts';
import type { Making } from '../making.ts';
import { inLineBefore, makePictures } from '../studio.ts';

/** What is kept of a set, so that it can go on after a restart. */
export interface SetPlan {
  /** Of one person. */
  selfies: StoredPicture[];
  templates: number[];
  seed: number;
}

const isThere = (file: string) =>
  access(file).then(
    () => true,
    () => false,
  );

/** Seconds that a portrait takes until one knows better. */
const firstGuess = 8;

/** The portraits of one set, made one after the other: whatever else is drawn meanwhile stays quick. */
export class PortraitSet {
  #finished = 0;
  #current: Making | undefined;
  /** Of the portraits made since the start, beside the guess. */
  readonly #seconds = [firstGuess];

  constructor(
    readonly id: string,
    readonly plan: SetPlan,
  ) {}

  /** Sees what was already made before a restart. */
  async recall(): Promise<void> {
    const { length: count } = this.plan.templates;
    while (this.#finished < count && (await isThere(await this.#pictureAt(this.#finished).file()))) this.#finished++;
  }

  /** Ends when all portraits are there, or with the first that can't be made. */
  async run(): Promise<void> {
    const { selfies, templates, seed } = this.plan;
    const photos = await Promise.all(selfies.map((selfie) => selfie.file()));
    for (let place = this.#finished; place < templates.length; place++) {
      const target = await this.#pictureAt(place).file();
      const wishes = { template: templates[place] as number, prompt: '', strength: 0.5 };
      const begun = performance.now();
      [this.#current] = makePictures([{ recipe: '/ai-photo', target, photos, wishes, place, variant: place, seed }]);
      await this.#current?.done;
      this.#seconds.push((performance.now() - begun) / 1000);
      this.#finished = place + 1;
    }
  }

  get pictures(): StoredPicture[] {
    return this.plan.templates.slice(0, this.#finished).map((_, place) => this.#pictureAt(place));
  }

  get state(): JobState {
    const making = this.#current;
    const hasBegun = this.#finished > 0 || making?.hasBegun === true;
    const { length: count } = this.plan.templates;
    // The middle one: the first portrait may have waited for the models to load.
    const usual = this.#seconds.toSorted((a, b) => a - b)[(this.#seconds.length - 1) >> 1] as number;
    const share = making && !making.isDone ? making.share : 0;
    return {
      draw_status: hasBegun ? 'RENDERING' : 'WAITING',
      progress: {
        process: Math.min(0.99, (this.#finished + share) / count),
        in_line: hasBegun || !making ? 0 : inLineBefore(making),
        time_left_in_seconds: Math.max(1, Math.ceil((count - this.#finished - share) * usual)),
      },
    };
  }

  #pictureAt(place: number): StoredPicture {
    const name = `${this.id}-${place}.jpg`;
    return { path: `pictures/${name}`, file: async () => join(await picturesFolder(), name) };
  }
}
