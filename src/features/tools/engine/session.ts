import { type Disposable, Scope } from '../../../common/scope';
import { batch, computed, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import type { PickedPhoto } from '../../../media/picker/picked-photo';
import type { PageArgs } from '../../../navigation/page-args';
import type { Path } from '../../../platform/files';
import type { Rect } from '../../../platform/window';
import type { Tool, ToolChoice, ToolContext } from './tool';
import { keyOf, type ToolJob, type ToolJobServices, type ToolOrder, type ToolPicture } from './tool-job';
import { ToolJobs } from './tool-jobs';

/** The photo at one moment: the first one, or an applied result. */
export interface Step {
  photo: PickedPhoto;
  /** What has brought it. */
  picture?: ToolPicture;
}

/** It may still be on its way, and may get lost there. */
export type Coming<T> = T | Promise<T | undefined>;

export interface SessionServices extends ToolJobServices {
  /** Makes the photo what the tool needs, or tells the user why it won't do. Nothing can be tapped meanwhile. */
  prepare(tool: Tool, photo: Coming<PickedPhoto>): Promise<PickedPhoto | undefined>;
  /** Something runs that has to end first. */
  tellBusy(): void;
  /** The user goes back to the workbench. */
  trackReturn(tool: Tool, isApplied: boolean): void;
  save(photo: PickedPhoto, picture: ToolPicture): Promise<boolean>;
  /** Nobody needs the page's files any more. */
  close(): void;
}

interface Start {
  photo: PickedPhoto;
  tool: Tool | undefined;
  args: PageArgs;
  /** For all files that are made for the page. */
  folder: Path;
  /** The id of the option that the page was opened for. */
  wanted?: number | undefined;
}

/** One photo on its way through the tools: what is open, what was made, and every step back to the beginning. */
export class EditorSession implements Disposable {
  readonly args: PageArgs;
  readonly folder: Path;
  readonly jobs: ToolJobs;
  /** All steps that can be gone to; the first one is the photo itself. */
  readonly steps: Signal<readonly Step[]>;
  /** Where among them the user stands. */
  readonly place: Signal<number> = signal(0);
  /** None is the workbench. */
  readonly tool: ReadonlySignal<Tool | undefined>;
  /** What the tool works on: the step's photo, made fit for it. */
  readonly photo: ReadonlySignal<PickedPhoto>;
  /** The face that the user has chosen on it, for tools that work on one. */
  readonly face: Signal<Rect | undefined> = signal<Rect | undefined>(undefined);
  /** What the tool changes, if that isn't the whole photo. */
  readonly part: ReadonlySignal<Rect | undefined>;
  /** The picture of the tool that the user looks at; its job may still be on its way. */
  readonly front: ReadonlySignal<ToolPicture | undefined>;
  /** The photo as it is seen: with the picture in front, or what that is made from. Several pictures lie above it. */
  readonly seen: ReadonlySignal<PickedPhoto>;
  /** What is seen one step back and one step on. */
  readonly beside: ReadonlySignal<readonly Path[]>;
  /** The picture in front may be applied and saved. */
  readonly isReady: ReadonlySignal<boolean>;
  /** The tools have made what is seen. */
  readonly canSave: ReadonlySignal<boolean>;
  /** What the picture that is seen was made from, if anything. */
  readonly before: ReadonlySignal<Path | undefined>;
  /** The way through what was made: by the open tool, if it has a chain, or by all tools. */
  readonly way: ReadonlySignal<{ place: number; last: number }>;
  /** How much of the page's lower part lies under the keyboard and what the user writes in. */
  readonly covered: Signal<number> = signal(0);
  /** The id of an option to begin with, until there is a choice or the tool closes. */
  wanted: number | undefined;
  /** What the user had asked to be made of the photo that this one has replaced. */
  handedOn: ToolChoice | undefined;
  readonly #services: SessionServices;
  readonly #open: Signal<{ tool: Tool | undefined; photo: PickedPhoto }>;
  readonly #picked: Signal<ToolPicture | 'none' | undefined> = signal<ToolPicture | 'none' | undefined>(undefined);
  readonly #end = new AbortController();
  /** Keeps what views need as long as the page is there. */
  readonly page = new Scope();
  /** Of the open tool. */
  #scope = new Scope();

  constructor({ photo, tool, args, folder, wanted }: Start, services: SessionServices) {
    this.args = args;
    this.folder = folder;
    this.wanted = wanted;
    this.#services = services;
    this.jobs = new ToolJobs(services);
    this.steps = signal<readonly Step[]>([{ photo }]);
    this.#open = signal({ tool, photo });
    this.tool = computed(() => this.#open.value.tool);
    this.photo = computed(() => this.#open.value.photo);
    this.part = computed(() => this.tool.value?.part?.of(this.photo.value, this.face.value));
    this.front = computed(() => {
      const picked = this.#picked.value;
      if (picked === 'none') return undefined;
      const isThere = picked && this.jobs.alike.value.includes(picked.job);
      return isThere ? picked : this.jobs.current.value?.pictures[0];
    });
    this.seen = computed(() => {
      const front = this.front.value;
      if (!front || front.job.pictures.length > 1) return this.photo.value;
      return front.open.value ?? front.job.order.photo;
    });
    this.beside = computed(() => {
      const { place, jobs } = this;
      const photoOf = (job: ToolJob | undefined) => job?.pictures[0]?.open.value;
      const photos = this.tool.value
        ? [jobs.place.value > 0 && (photoOf(jobs.previous.value) ?? this.photo.value), photoOf(jobs.next.value)]
        : [this.steps.value[place.value - 1]?.photo, this.steps.value[place.value + 1]?.photo];
      return photos.flatMap((photo) => (photo ? [photo.path] : []));
    });
    this.isReady = computed(() => this.front.value?.open.value !== undefined);
    this.canSave = computed(() => (this.tool.value ? this.isReady.value : this.place.value > 0));
    this.before = computed(() => {
      const [first] = this.steps.value;
      if (!this.tool.value) return this.place.value > 0 ? first?.photo.path : undefined;
      const { front } = this;
      const isPhotoMeant = this.tool.value.chain?.comparedWith === 'photo';
      return front.value?.open.value && (isPhotoMeant ? this.photo.value : front.value.job.order.photo).path;
    });
    this.way = computed(() => {
      const { tool, jobs } = this;
      if (!tool.value) return { place: this.place.value, last: this.steps.value.length - 1 };
      const isMoving = jobs.isBusy.value || ['drawing', 'arriving'].includes(this.front.value?.view.value.kind ?? '');
      return tool.value.chain && !isMoving
        ? { place: jobs.place.value, last: jobs.count.value }
        : { place: 0, last: 0 };
    });
  }

  /** Aborts when the page has gone. */
  get signal(): AbortSignal {
    return this.#end.signal;
  }

  get step(): Step {
    return this.steps.value[this.place.value] as Step;
  }

  /** Results that would be lost with the page: of the open tool, or the last step, which has all before it in it. */
  get hasUnsaved(): boolean {
    const made = this.jobs.newest?.pictures ?? [];
    const isNewestLost = made.length > 0 && !made.some(({ isSaved }) => isSaved);
    return isNewestLost || this.steps.peek().at(-1)?.picture?.isSaved === false;
  }

  /** Opens a tool on the photo as it is now. */
  async openTool(tool: Tool): Promise<void> {
    const photo = await this.#services.prepare(tool, this.step.photo);
    if (photo && !this.signal.aborted) this.#show(tool, photo);
  }

  /** Goes back to the workbench; what the tool has made is gone. */
  closeTool(): void {
    this.#return(false);
  }

  /** Begins anew with another photo, in the same tool. */
  async replacePhoto(picked: Coming<PickedPhoto>): Promise<void> {
    const tool = this.tool.peek();
    const photo = await (tool ? this.#services.prepare(tool, picked) : picked);
    if (!photo || this.signal.aborted) return;
    this.handedOn = this.jobs.fruitless.peek()?.order.choice;
    batch(() => {
      this.steps.value = [{ photo }];
      this.place.value = 0;
      this.#show(tool, photo);
    });
  }

  /** False, with a word to the user, while a job runs. To be asked before anything that changes the tool. */
  isFree(): boolean {
    const { isBusy, source } = this.jobs;
    // A drawn picture may still be arriving, and the next step goes on from it.
    const isComing = this.tool.peek()?.chain?.source === 'shown' && source && !source.open.peek();
    const isFree = !isBusy.peek() && !isComing;
    if (!isFree) this.#services.tellBusy();
    return isFree;
  }

  /** Runs the open tool with a choice, or shows what that has brought before. */
  choose<Choice extends ToolChoice>(tool: Tool<Choice>, choice: Choice): void {
    const current = this.jobs.current.peek();
    const order = this.#orderOf(tool as Tool, choice);
    if (order && current && !current.hasFailed && current.key === keyOf(order)) return;
    if (!this.isFree()) return;
    this.wanted = undefined;
    if (!order) {
      tool.photo.explain();
      return;
    }
    tool.trackChoice?.(choice, this.#context(current));
    if (this.jobs.showAgain(order)) return;
    tool.trackStart?.(choice, this.#context(current));
    this.jobs.start(order);
  }

  /** Makes the next step of the tool's chain. */
  goOn<Choice extends ToolChoice>(tool: Tool<Choice>, choice: Choice): void {
    if (!this.isFree()) return;
    const shown = tool.chain?.source === 'shown' ? this.jobs.source?.open.peek() : undefined;
    const context = this.#context(this.jobs.current.peek());
    tool.trackChoice?.(choice, context);
    tool.trackStart?.(choice, context);
    const photo = shown ?? this.photo.peek();
    const size = shown ? undefined : tool.chain?.firstSize?.(photo);
    this.jobs.goOn({ tool: tool as Tool, photo, size, choice, part: undefined });
  }

  /** Runs the same once more, for another result. */
  redo(): void {
    const current = this.jobs.current.peek();
    if (!current || !this.isFree()) return;
    const { tool, choice } = current.order;
    tool.trackStart?.(choice, this.#context(current));
    this.jobs.again(current);
  }

  /** Turns to another picture of the current choice, or to none. */
  pick(picture: ToolPicture | 'none'): void {
    this.#picked.value = picture;
  }

  /** Keeps what a view needs while the tool is open, also when the page is covered. */
  keep<T extends Disposable>(name: string, create: () => T): T {
    return this.#scope.keep(name, create);
  }

  /** Makes the picture in front the photo, and goes back to the workbench. */
  apply(): void {
    if (!this.isFree()) return;
    const picture = this.front.peek();
    const photo = picture?.open.peek();
    if (!picture || !photo) return;
    batch(() => {
      this.steps.value = [...this.steps.peek().slice(0, this.place.peek() + 1), { photo, picture }];
      this.place.value++;
      this.#return(true);
    });
  }

  /** Goes one step back or forth. */
  go(by: -1 | 1): void {
    const place = this.place.peek() + by;
    const step = this.steps.peek()[place];
    if (this.tool.peek()?.chain && !this.jobs.isBusy.peek()) this.jobs.go(by);
    if (!step || this.tool.peek()) return;
    batch(() => {
      this.place.value = place;
      this.#show(undefined, step.photo);
    });
  }

  /** Saves what the user looks at. Gives false when that has failed. */
  async save(): Promise<boolean> {
    const picture = this.tool.peek() ? this.front.peek() : this.step.picture;
    const photo = picture?.open.peek();
    if (!picture || !photo) return false;
    const isDone = await this.#services.save(photo, picture);
    if (isDone) picture.isSaved = true;
    return isDone;
  }

  dispose(): void {
    this.#end.abort();
    this.#scope.dispose();
    this.page.dispose();
    this.jobs.dispose();
    this.#services.close();
  }

  #return(isApplied: boolean): void {
    const tool = this.tool.peek();
    if (tool) this.#services.trackReturn(tool, isApplied);
    this.#show(undefined, this.step.photo);
  }

  #show(tool: Tool | undefined, photo: PickedPhoto): void {
    this.#scope.dispose();
    this.#scope = new Scope();
    if (tool !== this.tool.peek()) this.handedOn = this.wanted = undefined;
    batch(() => {
      this.jobs.dispose();
      this.#picked.value = this.face.value = undefined;
      this.#open.value = { tool, photo };
    });
  }

  #context(current: ToolJob | undefined): ToolContext {
    return { args: this.args, isFirst: current === undefined };
  }

  #orderOf(tool: Tool, choice: ToolChoice): ToolOrder | undefined {
    const photo = this.photo.peek();
    const rect = this.part.peek();
    if (tool.part && !rect) return undefined;
    return { tool, photo, choice, part: tool.part && rect && { rect, rule: tool.part } };
  }
}
