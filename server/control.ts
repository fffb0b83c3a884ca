import type { IncomingMessage, ServerResponse } from 'node:http';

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

/** One answer of a scripted job; `after` is how long it stands, in milliseconds. The last step stays. */
export interface JobStep {
  status: string;
  process?: number;
  in_line?: number;
  time_left?: number;
  after?: number;
  [more: string]: unknown;
}

/** What one trial of the app has asked for and was told. */
export class Trial {
  requests: LoggedRequest[] = [];
  journal: unknown[] = [];
  answers: ScriptedAnswer[] = [];
  jobs: { kind: 'render' | 'draw'; steps: JobStep[] }[] = [];
  /** How much faster than usual jobs run. */
  speed = 1;
  readonly streams = new Set<ServerResponse>();

  reset(): void {
    Object.assign(this, { requests: [], journal: [], answers: [], jobs: [], speed: 1 });
  }

  takeAnswer(method: string, path: string): ScriptedAnswer | undefined {
    const found = this.answers.find((answer) => answer.path === path && (answer.method ?? method) === method);
    if (found) {
      found.times = (found.times ?? 1) - 1;
      if (found.times <= 0) this.answers.splice(this.answers.indexOf(found), 1);
    }
    return found;
  }

  takeJob(kind: 'render' | 'draw'): JobStep[] | undefined {
    const index = this.jobs.findIndex((job) => job.kind === kind);
    return index < 0 ? undefined : this.jobs.splice(index, 1)[0]?.steps;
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
    trial = new Trial();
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
      return void trial.journal.push(...(body as unknown[]));
    case 'POST answers':
      return void trial.answers.push(...([body].flat() as ScriptedAnswer[]));
    case 'POST jobs':
      return void trial.jobs.push(...([body].flat() as Trial['jobs']));
    case 'POST stream':
      return trial.broadcast(body);
    case 'POST speed':
      trial.speed = (body as { factor: number }).factor;
      return undefined;
    default:
      throw new TypeError(`There is no control address "${call}".`);
  }
}
