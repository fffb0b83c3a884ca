import { setWasmPaths } from '@tensorflow/tfjs-backend-wasm';
import { loadGraphModel } from '@tensorflow/tfjs-converter';
import { env, ready, setBackend } from '@tensorflow/tfjs-core';
import { once } from '../../common/once';
import { counting, withAnswer } from '../http';

const startBackend = once(async () => {
  // The threaded build breaks once a bundler has minified it.
  env().set('WASM_HAS_MULTITHREAD_SUPPORT', false);
  setWasmPaths('/wasm/');
  await setBackend('wasm');
  await ready();
});

/** What a worker tells its page while models are on their way. */
export interface ModelProgress {
  /** From 0 to 1. */
  fetched: number;
}

/** What is on its way, in bytes. */
const awaited = { models: 0, size: 0, received: 0 };

function tellProgress(): void {
  const fetched = awaited.models ? Math.min(1, awaited.received / awaited.size) : 1;
  postMessage({ fetched } satisfies ModelProgress);
}

/** Gives up when nothing comes any more: all later pictures wait for this one. */
const fetchWatched = (url: RequestInfo | URL): Promise<Response> =>
  withAnswer({ method: 'GET', url: String(url), answerWithin: 15_000, mayBeKept: true }, async ({ body }, waitOn) => {
    waitOn();
    const watched = counting((size) => {
      waitOn();
      awaited.received += size;
      tellProgress();
    });
    return new Response(await new Response(body?.pipeThrough(watched)).blob());
  });

/** A model that is loaded when it is first asked for. */
const model = (name: string, size: number) =>
  once(async () => {
    await startBackend();
    awaited.models++;
    awaited.size += size;
    try {
      return await loadGraphModel(`/models/${name}.json`, { fetchFunc: fetchWatched });
    } finally {
      if (!--awaited.models) awaited.size = awaited.received = 0;
      tellProgress();
    }
  });

export const models = {
  blazeface: model('blazeface', 0.6e6),
  facemesh: model('facemesh', 1.6e6),
  iris: model('iris', 2.7e6),
  centernet: model('centernet', 4.2e6),
};
export type ModelName = keyof typeof models;
