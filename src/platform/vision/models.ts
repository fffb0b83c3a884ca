import { setWasmPaths } from '@tensorflow/tfjs-backend-wasm';
import { loadGraphModel } from '@tensorflow/tfjs-converter';
import { env, ready, setBackend } from '@tensorflow/tfjs-core';
import { once } from '../../common/once';

const startBackend = once(async () => {
  // The threaded build breaks once a bundler has minified it.
  env().set('WASM_HAS_MULTITHREAD_SUPPORT', false);
  setWasmPaths('/wasm/');
  await setBackend('wasm');
  await ready();
});

/** A model that is loaded when it is first asked for. */
const model = (name: string) =>
  once(async () => {
    await startBackend();
    return loadGraphModel(`/models/${name}.json`);
  });

export const models = {
  blazeface: model('blazeface'),
  facemesh: model('facemesh'),
  iris: model('iris'),
  centernet: model('centernet'),
};
export type ModelName = keyof typeof models;
