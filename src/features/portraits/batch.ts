import { flag, type Infer, int, jsonText, listOf, optional, real, record, required, text } from '../../common/record';
import type { DrawModel } from '../../data/draw-model';
import type { AIProfile, DrawProcessResponse } from '../../net/api/answers';
import { digests } from '../../platform/digests';

/** `status` of a batch. */
export const BatchStatus = { fresh: 0, running: 1, done: 2, failed: -1 } as const;

const taskState = record({
  id: required('id', text),
  /** "step1" while the backend has only taken it, "step2" while it draws, "step3" while the last portraits are fetched. */
  stage: required('stage', text),
  /** One of `BatchStatus`. */
  status: optional('status', int, BatchStatus.fresh),
  /** Seconds; -1 when it isn't known, as for the next two. */
  timeLeft: optional('time_left', int, -1),
  /** From 0 to 1. */
  progress: optional('progress', real, -1),
  inLine: optional('in_line', int, -1),
});

/** A batch as its row in the database has it. */
export const portraitBatch = record({
  /** 0 until it is stored. */
  id: optional('_id', int, 0),
  /** The `tabId` of the set that is drawn. */
  groupId: required('group_id', text),
  groupName: required('group_name', text),
  profileCoverUrl: required('profile_cover_url', text),
  profileIds: required('profile_ids', jsonText(listOf(text))),
  modelIds: required('model_ids', jsonText(listOf(int))),
  photoCount: required('photo_count', int),
  /** In their order; more come at the end while the batch is drawn. */
  photoUrls: optional('photo_urls', jsonText(listOf(text))),
  /** The portraits on the device, once all are there. */
  photoPaths: optional('photo_paths', jsonText(listOf(text))),
  /** The backend's name for the batch. */
  drawId: optional('draw_id', text),
  taskState: required('task_state', jsonText(taskState)),
  isUnread: optional('is_unread', flag, true),
  /** Milliseconds since the epoch. */
  createdAt: required('created_at', int),
});

/** The portraits of one set, drawn of one person. */
export type PortraitBatch = Infer<typeof portraitBatch>;
export type BatchOrder = Pick<
  PortraitBatch,
  'groupId' | 'groupName' | 'profileCoverUrl' | 'profileIds' | 'modelIds' | 'createdAt'
>;

/** The portraits of a set that are meant for this person; all, when none says for whom it is. */
export function templatesFor(gender: AIProfile['gender'], templates: readonly DrawModel[]): readonly DrawModel[] {
  const own = templates.filter(({ sex }) => sex === gender);
  return own.length ? own : templates;
}

export const newBatch = (order: BatchOrder): PortraitBatch => ({
  ...order,
  id: 0,
  photoCount: order.modelIds.length,
  photoUrls: [],
  photoPaths: [],
  drawId: undefined,
  taskState: { id: digests.uuid(), stage: '', status: BatchStatus.fresh, timeLeft: -1, progress: -1, inLine: -1 },
  isUnread: true,
});

type BatchNews =
  /** The user wants a failed one after all. */
  | { kind: 'retried' }
  | { kind: 'answered'; answer: DrawProcessResponse }
  | { kind: 'fetched'; paths: string[] }
  /** `isLost` when the backend has given it up or doesn't know it: only a new one can help. */
  | { kind: 'failed'; isLost: boolean };

/** What becomes of a batch with the news. */
export function advance(batch: PortraitBatch, news: BatchNews): PortraitBatch {
  const { drawId, taskState: state } = batch;
  if (news.kind === 'fetched') {
    return { ...batch, photoPaths: news.paths, taskState: { ...state, status: BatchStatus.done } };
  }
  if (news.kind === 'failed') {
    return {
      ...batch,
      // The next batch has portraits of its own.
      ...(news.isLost && { drawId: undefined, photoUrls: [] }),
      taskState: { ...state, status: BatchStatus.failed },
    };
  }
  if (news.kind === 'retried') {
    const unknown = { timeLeft: -1, progress: -1, inLine: -1 };
    return { ...batch, taskState: { ...state, ...unknown, status: BatchStatus.running } };
  }
  const { status, progress, imageUrls, drawRequestId } = news.answer;
  const stage = drawId === undefined ? 'step1' : status === 'SUCCEED' ? 'step3' : 'step2';
  return {
    ...batch,
    drawId: drawRequestId,
    photoUrls: imageUrls ?? batch.photoUrls,
    photoCount: imageUrls?.length ?? batch.photoCount,
    taskState: {
      ...state,
      stage,
      status: BatchStatus.running,
      timeLeft: progress.secondsLeft,
      progress: progress.process,
      inLine: progress.inLine,
    },
  };
}

const lasting = ({ drawId, photoUrls, photoPaths, taskState: { status, stage } }: PortraitBatch) =>
  JSON.stringify([status, stage, drawId, photoUrls, photoPaths]);

/** Whether a restart would miss more than how far it was. */
export const isWorthStoring = (before: PortraitBatch, after: PortraitBatch): boolean =>
  lasting(before) !== lasting(after);
