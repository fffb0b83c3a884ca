import { computed, type ReadonlySignal } from '../../../common/signals';
import type { PhotoDrawValues, ResultTaskType } from '../../../data/photo-draw';
import { DrawJob, type DrawNews, type DrawOrder, type DrawServices, type DrawState } from '../../jobs';

export interface DrawFacts {
  values: PhotoDrawValues;
  taskType: ResultTaskType;
  /** How many pictures are asked for; 0 leaves that to the backend. */
  count: number;
  /** The draw that this one follows. */
  lastDrawId?: string | undefined;
}

/** One draw of the page. Its pictures belong to entries, which know their place in it. */
export class ResultDraw implements DrawFacts {
  readonly values: PhotoDrawValues;
  readonly taskType: ResultTaskType;
  readonly count: number;
  readonly lastDrawId: string | undefined;
  readonly job: DrawJob;
  readonly isOver: ReadonlySignal<boolean>;

  constructor(
    { values, taskType, count, lastDrawId }: DrawFacts,
    order: DrawOrder,
    services: DrawServices,
    hear: (news: DrawNews, draw: ResultDraw) => void,
  ) {
    this.values = values;
    this.taskType = taskType;
    this.count = count;
    this.lastDrawId = lastDrawId;
    this.job = new DrawJob(order, services, (news) => hear(news, this));
    this.isOver = computed(() => this.job.isOver);
  }

  get state(): ReadonlySignal<DrawState> {
    return this.job.state;
  }

  /** The backend's name for it, once it has one. */
  get id(): string | undefined {
    return this.state.peek().id;
  }
}
