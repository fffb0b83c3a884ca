import { type Infer, oneOf } from '../common/record';

export const drawStatus = oneOf('SUCCEED', 'FAILED', 'NSFW', 'WAITING', 'RENDERING', 'DETAIL_FIXING', 'falseSucceed');
/** How far a job is, as the backend says it. */
export type DrawStatus = Infer<typeof drawStatus>;
