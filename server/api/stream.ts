import { type Call, type Endpoint, handled } from '../call.ts';
import { getReady } from '../pictures/studio.ts';

const started = Math.trunc(Date.now() / 1000);

/** The switches as everybody has them who takes part in no experiment. */
const remoteConfig = (more: object = {}) => ({
  config_code: 'default',
  config_object: { ad_switch: process.env.ADS === '1', init_model_id: '-1' },
  get_time: started,
  is_attribution: false,
  is_default: true,
  ...more,
});

function openStream({ trial, response }: Call) {
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-cache' });
  for (const message of [{ type: 'connect' }, { type: 'config', data: remoteConfig() }]) {
    response.write(`data: ${JSON.stringify(message)}\n\n`);
  }
  trial.streams.add(response);
  // Who opens the app soon has a photo for us; few tests do.
  if (!trial.name) getReady();
  response.on('close', () => trial.streams.delete(response));
  return handled;
}

export const stream: Record<string, Endpoint> = {
  'GET /config/Harvolk/sse': openStream,
  'POST /users/report_attribution': () => remoteConfig({ is_attribution: true }),
};
