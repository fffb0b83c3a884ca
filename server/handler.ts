import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import { type BodyPart, readBody } from './body.ts';
import { control, type ScriptedAnswer, type Trial, trialOf } from './control.ts';
import { endpoints } from './endpoints.ts';
import { Answer, ApiFailure, allowEveryOrigin, sendJson } from './http.ts';

/** One request of the app, as its endpoint sees it. */
export interface Call {
  method: string;
  path: string;
  /** The parts of the path that the endpoint's pattern leaves open, such as an id. */
  params: string[];
  query: URLSearchParams;
  headers: IncomingMessage['headers'];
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

/** The local backend. Gives false for an address that is not its own. */
export async function handle(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const origin = `http://${request.headers.host ?? 'localhost'}`;
  const { pathname: path, searchParams: query } = new URL(request.url ?? '/', origin);
  const { method = 'GET' } = request;
  const trial = trialOf(request);

  if (path.startsWith('/__control/')) {
    const { body } = await readBody(request);
    try {
      sendJson(response, 200, control(trial, `${method} ${path.slice('/__control/'.length)}`, body));
    } catch (error) {
      sendJson(response, 400, { message: String(error) });
    }
    return true;
  }

  const found = find(method, path);
  if (!found) return false;
  allowEveryOrigin(request, response);
  if (method === 'OPTIONS') {
    response.writeHead(204).end();
    return true;
  }

  const at = Date.now();
  const { body, form } = await readBody(request);
  if (found.isLogged) {
    trial.requests.push({ at, method, path, query: listed(query), headers: request.headers, body });
  }
  const scripted = trial.takeAnswer(method, path);
  if (scripted && (await play(scripted, response))) return true;

  const { params } = found;
  const call = { method, path, params, query, headers: request.headers, body, form, origin, trial, request, response };
  try {
    const result = await found.endpoint(call);
    if (result === handled) return true;
    if (result instanceof Answer) sendJson(response, result.status, result.body, result.headers);
    else sendJson(response, 200, result);
  } catch (error) {
    if (response.headersSent) response.destroy();
    else if (error instanceof ApiFailure) {
      const { status, message, code, headers } = error;
      sendJson(response, status, { message, code, status }, headers);
    } else {
      console.error(`${method} ${path}`, error);
      sendJson(response, 500, { message: String(error), status: 500 });
    }
  }
  return true;
}

/** Gives false when the real answer should follow. */
async function play(answer: ScriptedAnswer, response: ServerResponse): Promise<boolean> {
  if (answer.delay) await sleep(answer.delay);
  if (answer.drop) response.destroy();
  else if (answer.status === undefined) return false;
  else if (typeof answer.body === 'string') response.writeHead(answer.status, answer.headers).end(answer.body);
  else sendJson(response, answer.status, answer.body, answer.headers);
  return true;
}

interface Found {
  endpoint: Endpoint;
  params: string[];
  isLogged: boolean;
}

function find(method: string, path: string): Found | undefined {
  for (const [name, endpoint] of Object.entries(endpoints)) {
    const [ownMethod, pattern = ''] = name.split(' ');
    if (method !== 'OPTIONS' && method !== 'HEAD' && ownMethod !== method) continue;
    const match = new RegExp(`^${pattern.replaceAll('*', '([^/]+)')}$`).exec(path);
    // Pictures and clips would bury everything else in the log.
    if (match) return { endpoint, params: match.slice(1), isLogged: !path.startsWith('/media/') };
  }
  return undefined;
}

function listed(query: URLSearchParams): Record<string, string | string[]> {
  const names = [...new Set(query.keys())];
  return Object.fromEntries(
    names.map((name) => {
      const values = query.getAll(name);
      return [name, values.length > 1 ? values : (values[0] ?? '')];
    }),
  );
}
