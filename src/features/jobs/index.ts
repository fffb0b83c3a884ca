export { asksForPhoto, type DrawFailureNotice, drawFailureNotice, showDrawFailure } from './draw-failures';
export {
  type DrawInput,
  DrawJob,
  type DrawNews,
  type DrawnPicture,
  type DrawOrder,
  type DrawServices,
  type DrawState,
} from './draw-job';
export { drawServices } from './draw-services';
export * from './errors';
export { type Patience, untilAnswered } from './patience';
export { pollRules } from './poll';
export { type Course, follow, type Pace, type ShownProgress, shownAt } from './progress';
export { checkPromptBlockedWords } from './prompt-check';
export type { RingPace } from './ring';
export { type JobState, runJob } from './run';
export { RunningJob } from './running-job';
