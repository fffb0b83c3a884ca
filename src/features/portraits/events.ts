import { AppEvent } from '../../common/event-bus';
import type { PortraitWork } from './batches';

/** The backend draws the portraits that the user has just asked for. */
export class PortraitsStartedEvent extends AppEvent {
  constructor(readonly work: PortraitWork) {
    super();
  }
}

/** All portraits of a batch are on the device. */
export class PortraitsFinishedEvent extends AppEvent {
  constructor(readonly work: PortraitWork) {
    super();
  }
}
