import type { Endpoint } from '../call.ts';

/** What the app reports is in the log of its requests; nobody else reads it. */
const noted = () => null;

export const users: Record<string, Endpoint> = {
  'POST /report_info': noted,
  'POST /users/request_feedback': noted,
};
