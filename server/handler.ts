import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import { RecordError } from '../src/common/record.ts';
import { type BodyPart, readBody, removeFiles } from './body.ts';
import { type Endpoint, handled } from './call.ts';
import { control, type ScriptedAnswer, trialOf } from './control.ts';
import { endpoints } from './endpoints.ts';
import { Answer, ApiFailure, addressOf, checkCaller, sendJson } from './http.ts';

/** The local backend. Gives false for an address that is not its own. */
export async function handle(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const { method = 'GET', headers } = request;
  let form: BodyPart[] = [];
  try {
    const { origin, pathname: path, searchParams: query } = addressOf(request);
    const isControl = path.startsWith('/__control/');
    const found = isControl ? undefined : find(method, path);
    if (!isControl && !found) return false;

    checkCaller(request, response);
    if (method === 'OPTIONS') {
      response.writeHead(204).end();
      return true;
    }
    const trial = trialOf(request);
    const at = Date.now();
    const read = await readBody(request);
    form = read.form;
    const { body } = read;
    if (!found) {
      sendJson(response, 200, control(trial, `${method} ${path.slice('/__control/'.length)}`, body));
      return true;
    }
    // Pictures and clips would bury everything else in the log.
    if (!path.startsWith('/media/')) trial.log({ at, method, path, query: listed(query), headers, body });
    await trial.pass(path);
    const scripted = trial.takeAnswer(method, path);
    if (scripted && (await play(scripted, response))) return true;
    const params = found.params.map((part) => decodeURIComponent(part));
    const result = await found.endpoint({ params, query, body, form, origin, trial, request, response });
    if (result === handled) return true;
    if (result instanceof Answer) sendJson(response, 200, result.body, result.headers);
    else sendJson(response, 200, result);
  } catch (error) {
    sendFailure(response, `${method} ${request.url?.split('?')[0]}`, error);
  } finally {
    await removeFiles(form);
  }
  return true;
}

function sendFailure(response: ServerResponse, name: string, error: unknown): void {
  if (response.headersSent || response.destroyed) {
    response.destroy();
  } else if (error instanceof ApiFailure) {
    const { status, message, code, headers } = error;
    sendJson(response, status, { message, code, status }, headers);
  } else if (error instanceof RecordError || error instanceof URIError) {
    sendJson(response, 400, { message: error.message, status: 400 });
  } else {
    console.error(name, error);
    sendJson(response, 500, { message: String(error), status: 500 });
  }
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

const patterns = Object.entries(endpoints).map(([name, endpoint]) => {
  const [method, pattern = ''] = name.split(' ');
  const expression = pattern.replaceAll(/\*\*?/g, (stars) => (stars === '**' ? '(.+)' : '([^/]+)'));
  return { method, path: new RegExp(`^${expression}$`), endpoint };
});

function find(method: string, path: string): { endpoint: Endpoint; params: string[] } | undefined {
  const wanted = method === 'HEAD' ? 'GET' : method;
  for (const { method, path: pattern, endpoint } of patterns) {
    const match = wanted === 'OPTIONS' || wanted === method ? pattern.exec(path) : null;
    if (match) return { endpoint, params: match.slice(1) };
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
