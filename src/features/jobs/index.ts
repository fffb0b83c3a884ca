export * from './errors';
export { type JobContext, type PollRules, pollJob, pollRules } from './poll';
export { type Course, follow, type Pace, type ShownProgress, shownAt } from './progress';
export { checkPromptBlockedWords } from './prompt-check';
export { type Job, type JobState, runJob } from './run';
