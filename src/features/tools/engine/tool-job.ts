import { appLogWarning } from '../../../common/logger';
import { computed, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { uniqueTime } from '../../../common/unique-time';
import type { PickedPhoto } from '../../../media/picker/picked-photo';
import type { Path } from '../../../platform/files';
import type { Rect, Size } from '../../../platform/window';
import { type DrawInput, DrawJob, type DrawNews, type DrawServices, mapJobError, pollRules } from '../../jobs';
import type { PartRule, Tool, ToolChoice } from './tool';

/** What the user sees of one picture. */
export type PictureView =
  /** It waits or is being drawn: the ring. */
  | { kind: 'drawing' }
  /** It is drawn and on its way: the stars. */
  | { kind: 'arriving' }
  | { kind: 'failed'; why: 'draw' | 'picture' }
  /** One that may be sensitive is covered, and neither applied nor saved. */
  | { kind: 'ready'; photo: PickedPhoto; isCovered: boolean };

type FileState = { kind: 'none' | 'loading' | 'failed' } | { kind: 'ready'; photo: PickedPhoto };

export interface PhotoPart {
  rect: Rect;
  rule: PartRule;
}

/** What jobs need from the rest of the app. */
export interface ToolJobServices {
  draws: Omit<DrawServices, 'fetchAhead'>;
  /** Writes a part of a photo to a file of its own. */
  cut(photo: Path, part: PhotoPart): Promise<Path>;
  /** Brings a drawn picture to the device and lays it into the photo, if it is a part of it. */
  fetch(url: string, photo: PickedPhoto, part: PhotoPart | undefined, signal: AbortSignal): Promise<PickedPhoto>;
  begin(job: ToolJob): void;
  /** Analytics, which hears of everything before the page does. */
  hear(news: DrawNews, job: ToolJob): void;
  tellFailure(error: unknown, job: ToolJob): void;
}

/** One of the pictures that a job brings. */
export class ToolPicture {
  readonly view: ReadonlySignal<PictureView>;
  /** The photo as it has become, once it is there and may be seen. */
  readonly open: ReadonlySignal<PickedPhoto | undefined>;
  /** Nothing more will come of it, or nothing that may be seen. */
  readonly isLost: ReadonlySignal<boolean>;
  /** It lies in the gallery as it is now. */
  isSaved = false;
  readonly #file: Signal<FileState> = signal<FileState>({ kind: 'none' });

  constructor(
    readonly job: ToolJob,
    /** Among the pictures of the job. */
    readonly place: number,
  ) {
    this.view = computed(() => this.#view());
    this.open = computed(() => {
      const view = this.view.value;
      return view.kind === 'ready' && !view.isCovered ? view.photo : undefined;
    });
    this.isLost = computed(() => {
      const view = this.view.value;
      return view.kind === 'failed' || (view.kind === 'ready' && view.isCovered);
    });
  }

  /** Brings the picture; also once more, when it hasn't arrived. */
  async fetch(): Promise<void> {
    const { url } = this.job.draw.state.peek().pictures[this.place] ?? {};
    if (!url || ['loading', 'ready'].includes(this.#file.peek().kind)) return;
    this.#file.value = { kind: 'loading' };
    try {
      this.#file.value = { kind: 'ready', photo: await this.job.fileOf(url) };
    } catch (error) {
      if (this.job.isCancelled) return;
      appLogWarning('The picture of a tool did not arrive', error);
      this.#file.value = { kind: 'failed' };
    }
  }

  #view(): PictureView {
    const file = this.#file.value;
    const { kind, pictures } = this.job.draw.state.value;
    if (file.kind === 'ready') {
      return { kind: 'ready', photo: file.photo, isCovered: pictures[this.place]?.flag === 1 };
    }
    if (file.kind === 'failed') return { kind: 'failed', why: 'picture' };
    if (file.kind === 'loading') return { kind: 'arriving' };
    return kind === 'failed' || kind === 'done' ? { kind: 'failed', why: 'draw' } : { kind: 'drawing' };
  }
}

export interface ToolOrder {
  tool: Tool;
  photo: PickedPhoto;
  /** To be asked for, if it isn't the photo's. */
  size?: Size | undefined;
  choice: ToolChoice;
  part: PhotoPart | undefined;
}

/** Equal for runs that would bring the same. */
export const keyOf = ({ tool, photo, part, choice }: ToolOrder): string =>
  JSON.stringify([tool.name, photo.path, part?.rect, { ...choice, template: choice.template.id }]);

/** One run of a tool, from the photo to the pictures. */
export class ToolJob {
  readonly id = uniqueTime();
  readonly key: string;
  readonly draw: DrawJob;
  readonly pictures: readonly ToolPicture[];
  readonly isOver: ReadonlySignal<boolean>;
  isCancelled = false;
  /** One character for each picture, "1" for those that the user has saved. */
  savedFlags = '0000';
  readonly #end = new AbortController();
  readonly #files = new Map<string, Promise<PickedPhoto>>();

  constructor(
    readonly order: ToolOrder,
    private readonly services: ToolJobServices,
  ) {
    const { tool, photo, size = photo, part, choice } = order;
    /** By their names, under which they are uploaded. */
    const files = { photo: part ? () => services.cut(photo.path, part) : photo.path, ...tool.files?.(choice) };
    const inputs: Record<string, DrawInput> = {};
    for (const [name, file] of Object.entries(files)) if (file) inputs[name] = { path: name };
    this.key = keyOf(order);
    this.pictures = Array.from({ length: tool.pictures }, (_, place) => new ToolPicture(this, place));
    this.draw = new DrawJob(
      {
        inputs,
        request: (keys, signal) =>
          tool.request(choice, keys, signal, size).catch((failure) => {
            throw mapJobError(failure);
          }),
        rules: pollRules[tool.rules ?? 'tool'],
        ad: choice.template.isFree ? { scene: tool.adScene ?? 'DRAW' } : undefined,
      },
      {
        ...services.draws,
        upload: async (name, signal) => {
          const file = files[name as keyof typeof files];
          return services.draws.upload(typeof file === 'string' ? file : await file(), signal);
        },
        // They come in their order, and some tools show only the first.
        fetchAhead: async (url) => this.#files.size < tool.pictures && this.fileOf(url),
      },
      (news) => this.#hear(news),
    );
    this.isOver = computed(() => this.draw.isOver);
  }

  /** Each picture is brought once, and made ready while it can't be shown yet. */
  fileOf(url: string): Promise<PickedPhoto> {
    const known = this.#files.get(url);
    if (known !== undefined) return known;
    const { photo, part } = this.order;
    const file = this.services.fetch(url, photo, part, this.#end.signal);
    this.#files.set(url, file);
    file.catch(() => this.#files.delete(url));
    return file;
  }

  get hasFailed(): boolean {
    return this.draw.state.peek().kind === 'failed';
  }

  /** Ends it without a word. */
  cancel(): void {
    this.isCancelled = true;
    this.draw.cancel();
    this.#end.abort();
  }

  #hear(news: DrawNews): void {
    this.services.hear(news, this);
    // The draw's own state changes right after this.
    if (news.kind === 'pictures') queueMicrotask(() => this.pictures.forEach((picture) => void picture.fetch()));
    if (news.kind === 'failed') this.services.tellFailure(news.error, this);
  }
}

/** What a job of the tool was made with; an option is marked by it. */
export const choiceOf = <Choice extends ToolChoice>(
  job: ToolJob | undefined,
  tool: Tool<Choice>,
): Choice | undefined => (job?.order.tool.name === tool.name ? (job.order.choice as Choice) : undefined);
