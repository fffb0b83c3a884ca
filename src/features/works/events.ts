import { AppEvent } from '../../common/event-bus';
import type { VideoTaskState } from './task';

/** A clip is finished; its file may still be on its way to the device. */
export class VideoRenderSucceededEvent extends AppEvent {
  constructor(readonly work: VideoTaskState) {
    super();
  }
}

export class VideoRenderFailedEvent extends AppEvent {
  constructor(
    readonly work: VideoTaskState,
    readonly error: unknown,
    /** False when the backend has not even taken the request; the work has then left the list. */
    readonly wasAccepted: boolean,
  ) {
    super();
  }
}
