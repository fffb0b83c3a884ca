import type { Clock } from '../../common/clock';
import { computed, type ReadonlySignal, type Signal, signal } from '../../common/signals';
import { type GalleryItem, type RenderOrder, WorkStatus } from '../../data/gallery-item';
import { digests } from '../../platform/digests';
import type { Path } from '../../platform/files';
import { type Course, RunningJob, type ShownProgress } from '../jobs';
import { waitingPace } from './pace';

export type VideoStatus =
  | 'waiting'
  | 'rendering'
  | 'succeeded'
  /** The backend can't or won't make this clip. */
  | 'failed'
  /** We have lost track of it; `videoWorks.retry` goes on. */
  | 'errored';

/** The finished clip on its way to the device. */
export type ClipState =
  /** It isn't made yet. */
  | { kind: 'none' }
  | { kind: 'loading' }
  | { kind: 'ready'; path: Path }
  /** `videoWorks.loadClip` tries again. */
  | { kind: 'failed'; error: unknown };

/** One video work as pages see it: the same object as long as the work is in the list. */
export interface VideoTaskState {
  /** Names it in this run of the app; the backend's name for it is `item.id`. */
  readonly id: string;
  readonly item: ReadonlySignal<GalleryItem>;
  readonly status: ReadonlySignal<VideoStatus>;
  /** Goes on every 100 ms while it is watched and the clip is being made. */
  readonly progress: ReadonlySignal<ShownProgress>;
  readonly clip: ReadonlySignal<ClipState>;
}

export function videoStatusOf({ statusCode, progress }: GalleryItem): VideoStatus {
  const status = progress.extra?.status;
  if (status === 'FAILED' || status === 'NSFW') return 'failed';
  if (statusCode === WorkStatus.error) return 'errored';
  if (status === 'SUCCEED') return 'succeeded';
  return status === undefined || status === 'WAITING' ? 'waiting' : 'rendering';
}

/** What is shown of a work before the backend has said how far it is. */
export function firstCourse({ progress }: GalleryItem): Omit<Course, 'since'> {
  const { progress: fraction, inLine, secondsLeft } = progress;
  return { fraction: Math.max(0.05, fraction), inLine, secondsLeft, pace: waitingPace };
}

interface TaskOptions {
  /** Until the backend has taken the work. */
  order?: RenderOrder | undefined;
  clock: Clock;
  onClipWatched(task: VideoTask): void;
}

/** A work together with what runs for it. */
export class VideoTask implements VideoTaskState {
  readonly id = digests.uuid();
  readonly item: Signal<GalleryItem>;
  readonly status: ReadonlySignal<VideoStatus>;
  readonly job: RunningJob;
  readonly clip: Signal<ClipState>;
  order: RenderOrder | undefined;

  constructor(item: GalleryItem, { order, clock, onClipWatched }: TaskOptions) {
    this.order = order;
    this.item = signal(item);
    this.status = computed(() => videoStatusOf(this.item.value));
    this.job = new RunningJob(clock, firstCourse(item), () => ['waiting', 'rendering'].includes(this.status.value));
    this.clip = signal<ClipState>(item.targetPath ? { kind: 'ready', path: item.targetPath } : { kind: 'none' }, {
      watched: () => onClipWatched(this),
    });
  }

  get progress(): ReadonlySignal<ShownProgress> {
    return this.job.progress;
  }
}
