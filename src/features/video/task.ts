import { computed, type ReadonlySignal, type Signal, signal } from '../../common/signals';
import { type GalleryItem, type RenderOrder, WorkStatus } from '../../data/gallery-item';
import { digests } from '../../platform/digests';
import type { Path } from '../../platform/files';
import { type Course, type ShownProgress, shownAt } from '../jobs';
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
export function firstCourse({ progress }: GalleryItem, now: number): Course {
  const { progress: fraction, inLine, secondsLeft } = progress;
  return { fraction: Math.max(0.05, fraction), inLine, secondsLeft, since: now, pace: waitingPace };
}

interface TaskOptions {
  /** Until the backend has taken the work. */
  order?: RenderOrder | undefined;
  /** The clock's `monotonic` time, in steps. */
  time: ReadonlySignal<number>;
  now: number;
  onClipWatched(task: VideoTask): void;
}

/** A work together with what runs for it. */
export class VideoTask implements VideoTaskState {
  readonly id = digests.uuid();
  readonly item: Signal<GalleryItem>;
  readonly status: ReadonlySignal<VideoStatus>;
  readonly course: Signal<Course>;
  readonly progress: ReadonlySignal<ShownProgress>;
  readonly clip: Signal<ClipState>;
  order: RenderOrder | undefined;
  /** Ends everything that runs for the work, when that is deleted. */
  readonly end = new AbortController();

  constructor(item: GalleryItem, { order, time, now, onClipWatched }: TaskOptions) {
    this.order = order;
    this.item = signal(item);
    this.status = computed(() => videoStatusOf(this.item.value));
    this.course = signal(firstCourse(item, now));
    let shown: ShownProgress = this.course.peek();
    this.progress = computed(() => {
      const isRunning = this.status.value === 'waiting' || this.status.value === 'rendering';
      const next = shownAt(this.course.value, isRunning ? time.value : this.course.value.since);
      // The same object for the same values, so that nobody draws them again.
      if (next.fraction !== shown.fraction || next.secondsLeft !== shown.secondsLeft || next.inLine !== shown.inLine) {
        shown = next;
      }
      return shown;
    });
    this.clip = signal<ClipState>(item.targetPath ? { kind: 'ready', path: item.targetPath } : { kind: 'none' }, {
      watched: () => onClipWatched(this),
    });
  }
}
