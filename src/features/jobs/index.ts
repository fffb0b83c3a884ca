export * from './errors';
export { pollRules } from './poll';
export { type Course, follow, type Pace, type ShownProgress, shownAt } from './progress';
export { checkPromptBlockedWords } from './prompt-check';
export { type Accepted, type JobState, runJob } from './run';
export { RunningJob } from './running-job';
