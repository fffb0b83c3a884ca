import { join } from 'node:path';
import { type Call, type Endpoint, handled } from '../call.ts';
import { makeClip } from '../clips/clip-maker.ts';
import type { Trial } from '../control.ts';
import { ApiFailure, sendFile } from '../http.ts';
import { Job, refuseWhenBusy, withoutTrialWords } from '../jobs.ts';
import { clipsFolder } from '../storage.ts';
import { uploadedFile } from './uploads.ts';

interface RenderRequest {
  model_id: string;
  order_id: string;
  cropped_image_key?: string;
  cropped_video_key?: string;
  /** Seconds; millionths of a second when a video is drawn again. */
  video_duration: number;
  prompt?: string;
  extra_params?: { duration?: number; background_music_url?: string };
}

class Render extends Job {
  readonly order: string;
  /** The address that is given out has run out. */
  isExpired: boolean;

  constructor(trial: Trial, request: RenderRequest) {
    const { prompt = '', order_id } = request;
    super('render', trial, prompt, { inLine: 3, work: 20 }, (id) => renderClip(id, request));
    this.order = order_id;
    this.isExpired = prompt.includes('#expired');
  }
}

const clipPath = async (id: string) => join(await clipsFolder(), `${id}.mp4`);

async function renderClip(id: string, request: RenderRequest): Promise<void> {
  const { cropped_image_key: picture, cropped_video_key: video, extra_params: extra = {} } = request;
  await makeClip({
    target: await clipPath(id),
    picture: picture ? await uploadedFile(picture) : undefined,
    video: video ? await uploadedFile(video) : undefined,
    seconds: video ? request.video_duration / 1_000_000 : (extra.duration ?? request.video_duration),
    caption: withoutTrialWords(request.prompt ?? ''),
  });
}

function startRender({ trial, body }: Call) {
  const request = body as RenderRequest;
  if (typeof request?.model_id !== 'string' || typeof request.order_id !== 'string') {
    throw new ApiFailure(400, 'model_id and order_id: texts expected');
  }
  refuseWhenBusy(request.prompt ?? '');
  const renders = [...trial.jobs.values()].filter((job) => job instanceof Render);
  const known = renders.find(({ order }) => order === request.order_id);
  return { render_request_id: (known ?? new Render(trial, request)).id, draw_status: 'WAITING' };
}

function renderOf(trial: Trial, id: string): Render {
  const job = trial.jobs.get(id);
  if (job instanceof Render) return job;
  throw new ApiFailure(404, 'There is no such render.', 40006);
}

function tellProgress({ trial, query, origin }: Call) {
  const render = renderOf(trial, query.get('render_request_id') ?? '');
  const state = render.state();
  const address = `${origin}/media/renders/${render.id}.mp4${render.isExpired ? '?expired' : ''}`;
  return {
    render_request_id: render.id,
    ...(state.draw_status === 'SUCCEED' && { generated_video_address: address }),
    ...state,
  };
}

async function sendClip({ params: [id = ''], query, trial, request, response }: Call) {
  const render = trial.jobs.get(id);
  if (query.has('expired')) {
    // Whoever asks for the state again now gets a fresh address.
    if (render instanceof Render) render.isExpired = false;
    response.writeHead(400, { 'Content-Type': 'text/xml' }).end('<Error><Code>ExpiredToken</Code></Error>');
    return handled;
  }
  await render?.finishWork();
  await sendFile(request, response, await clipPath(id));
  return handled;
}

export const renders: Record<string, Endpoint> = {
  'POST /render': startRender,
  'GET /render/process': tellProgress,
  'POST /render/save_video_report': () => null,
  'GET /media/renders/*.mp4': sendClip,
};
