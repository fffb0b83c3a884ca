import type { IncomingMessage, ServerResponse } from 'node:http';
import type { BodyPart } from './body.ts';
import type { Trial } from './control.ts';

/** One request of the app, as its endpoint sees it. */
export interface Call {
  /** The parts of the path that the endpoint's pattern leaves open, such as an id. */
  params: string[];
  query: URLSearchParams;
  /** Decoded JSON, else a text. */
  body: unknown;
  /** The parts of a form, in their order. */
  form: BodyPart[];
  /** Scheme, host and port that the caller used; addresses in answers begin with it. */
  origin: string;
  trial: Trial;
  request: IncomingMessage;
  response: ServerResponse;
}

/** Gives what is sent as JSON, an `Answer`, or `handled` when it has answered by itself. */
export type Endpoint = (call: Call) => unknown;
export const handled = Symbol('handled');
