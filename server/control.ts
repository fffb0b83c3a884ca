import type { IncomingMessage, ServerResponse } from 'node:http';
import { ApiFailure } from './http.ts';
import type { Job } from './jobs.ts';

export interface LoggedRequest {
  at: number;
  method: string;
  path: string;
  query: Record<string, string | string[]>;
  headers: Record<string, unknown>;
  body: unknown;
}

/** What a test wants the next answers of a path to be. Without a status the real answer follows the delay. */
export interface ScriptedAnswer {
  method?: string;
  path: string;
  times?: number;
  status?: number;
  headers?: Record<string, string>;
  body?: unknown;
  delay?: number;
  /** Breaks the connection off. */
  drop?: boolean;
}

export type JobKind = 'render' | 'draw';

/**
 * One answer of a scripted job. Each is given at least once and stands for `after` milliseconds; the last one stays.
 * Members of an answer that have no name here are passed on, and replace the real ones.
 */
export interface JobStep {
  status: string;
  process?: number;
  in_line?: number;
  time_left?: number;
  after?: number;
  [more: string]: unknown;
}

/** How many requests and notes are kept to be looked at, and how long a body may be, in characters. */
const [mostRequests, mostNotes, longestBody] = [1000, 10_000, 20_000];

/** What keeps the answers of a path back, once so many have passed. */
interface Gate {
  free: number;
  opened: Promise<void>;
  open(): void;
}

/** What one trial of the app has asked for and was told. */
export class Trial {
  /** The latest ones. */
  requests: LoggedRequest[] = [];
  journal: unknown[] = [];
  answers: ScriptedAnswer[] = [];
  /** How the next jobs are to go. */
  scripts: { kind: JobKind; steps: JobStep[] }[] = [];
  jobs = new Map<string, Job>();
  /** How much faster than usual jobs run. */
  speed = 1;
  streams = new Set<ServerResponse>();
  gates = new Map<string, Gate>();

  constructor(readonly name = '') {}

  /** Forgets everything but who listens to the event stream, and what lies on the disk. */
  reset(): void {
    const { streams, gates, name } = this;
    for (const { open } of gates.values()) open();
    Object.assign(this, new Trial(name), { streams });
  }

  log(request: LoggedRequest): void {
    const length = JSON.stringify(request.body)?.length ?? 0;
    this.requests.push(length > longestBody ? { ...request, body: `${length} characters, not kept` } : request);
    if (this.requests.length > mostRequests) this.requests.shift();
  }

  /** Keeps back the answers of a path until it is released; `free` more may pass before. */
  hold(path: string, free = 0): void {
    this.release(path);
    let open = () => {};
    const opened = new Promise<void>((resolve) => {
      open = resolve;
    });
    this.gates.set(path, { free, opened, open });
  }

  release(path: string): void {
    this.gates.get(path)?.open();
    this.gates.delete(path);
  }

  /** Waits as long as the answers of a path are held. */
  async pass(path: string): Promise<void> {
    const gate = this.gates.get(path);
    if (gate && gate.free-- <= 0) await gate.opened;
  }

  takeAnswer(method: string, path: string): ScriptedAnswer | undefined {
    const found = this.answers.find((answer) => answer.path === path && (answer.method ?? method) === method);
    if (found) {
      found.times = (found.times ?? 1) - 1;
      if (found.times <= 0) this.answers.splice(this.answers.indexOf(found), 1);
    }
    return found;
  }

  takeScript(kind: JobKind): JobStep[] | undefined {
    const index = this.scripts.findIndex((script) => script.kind === kind);
    return index < 0 ? undefined : this.scripts.splice(index, 1)[0]?.steps;
  }

  /** Sends one message to every open event stream. */
  broadcast(message: unknown): void {
    const data = typeof message === 'string' ? message : JSON.stringify(message);
    const lines = data.split('\n').map((line) => `data: ${line}\n`);
    for (const stream of this.streams) stream.write(`${lines.join('')}\n`);
  }
}

const trials = new Map<string, Trial>();

/** Tests that run side by side tell themselves apart by a cookie; without one there is a single trial for all. */
export function trialOf({ headers }: IncomingMessage): Trial {
  const name = /(?:^|;\s*)trial=([^;]+)/.exec(headers.cookie ?? '')?.[1] ?? '';
  let trial = trials.get(name);
  if (!trial) {
    trial = new Trial(name);
    trials.set(name, trial);
  }
  return trial;
}

/** The addresses for tests and for trying things out, below "/__control/". */
export function control(trial: Trial, call: string, body: unknown): unknown {
  switch (call) {
    case 'POST reset':
      return trial.reset();
    case 'GET requests':
      return trial.requests;
    case 'GET journal':
      return trial.journal;
    case 'POST journal':
      trial.journal = [...trial.journal, ...(body as unknown[])].slice(-mostNotes);
      return undefined;
    case 'POST answers':
      return void trial.answers.push(...([body].flat() as ScriptedAnswer[]));
    case 'POST hold': {
      const { path, free } = body as { path: string; free?: number };
      return trial.hold(path, free);
    }
    case 'POST release':
      return trial.release((body as { path: string }).path);
    case 'POST jobs':
      return void trial.scripts.push(...([body].flat() as Trial['scripts']));
    case 'POST stream':
      return trial.broadcast(body);
    case 'POST speed':
      trial.speed = (body as { factor: number }).factor;
      return undefined;
    default:
      throw new ApiFailure(404, `There is no control address "${call}".`);
  }
}
