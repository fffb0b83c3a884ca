import { type Call, type Endpoint, handled } from '../call.ts';
import type { Trial } from '../control.ts';
import { ApiFailure, sendFile } from '../http.ts';
import { Job, refuseWhenBusy } from '../jobs.ts';
import { uploadedFile } from './uploads.ts';

interface DrawRequest {
  cropped_image_key?: string;
  cropped_image_keys?: string[];
  image_key?: string;
  draw_num?: number;
  profile_ids?: string[];
  model_ids?: number[];
  prompt?: string;
  ext_args?: { custom_prompt?: string };
}

/** So far the result of every drawing is the picture that it began with. */
class Draw extends Job {
  readonly keys: string[];

  constructor(trial: Trial, request: DrawRequest, prompt: string) {
    super('draw', trial, prompt, { inLine: 0, work: 2 }, async () => {});
    const face = trial.profiles.find(({ id }) => id === request.profile_ids?.[0])?.faceKey;
    const key = request.cropped_image_key ?? request.cropped_image_keys?.[0] ?? request.image_key ?? face;
    this.keys = key ? Array(request.model_ids?.length || request.draw_num || 1).fill(key) : [];
  }
}

const drawOf = (trial: Trial, id: string): Draw => {
  const job = trial.jobs.get(id);
  if (job instanceof Draw) return job;
  throw new ApiFailure(404, 'There is no such drawing.', 40006);
};

const addressOf = (origin: string, key: string) => `${origin}/media/uploads/${key}`;

function answerOf(draw: Draw, origin: string) {
  const state = draw.state();
  const addresses = state.draw_status === 'SUCCEED' ? draw.keys.map((key) => addressOf(origin, key)) : [];
  const flags = addresses.map(() => 0);
  return {
    draw_request_id: draw.id,
    draw_num: draw.keys.length,
    generated_image_address: addresses[0],
    generated_image_addresses: addresses,
    image_nsfw_flag: flags,
    image_nsfw_flag_v2: flags,
    ...state,
  };
}

function startDraw({ trial, body }: Call) {
  const request = (body ?? {}) as DrawRequest;
  const prompt = request.ext_args?.custom_prompt ?? request.prompt ?? '';
  refuseWhenBusy(prompt);
  const draw = new Draw(trial, request, prompt);
  const progress = { process: 0, in_line: 0, time_left_in_seconds: 2 };
  return { draw_request_id: draw.id, draw_status: 'WAITING', draw_num: draw.keys.length, progress };
}

const tellProgress = ({ trial, query, origin }: Call) =>
  answerOf(drawOf(trial, query.get('draw_request_id') ?? ''), origin);

/** The large version of a drawn picture. The same values start it and ask for it. */
function drawLarge({ trial, query, origin }: Call) {
  const { keys, id } = drawOf(trial, query.get('draw_request_id') ?? '');
  const key = keys[Number(query.get('image_index'))];
  if (!key) throw new ApiFailure(404, 'There is no such picture.', 40006);
  const progress = { process: 1, in_line: 0, time_left_in_seconds: 0 };
  return { status: 'SUCCEED', progress, generated_image_address: addressOf(origin, key), draw_request_id: id };
}

function share({ trial, body, origin }: Call) {
  const { draw_request_id, image_index } = body as { draw_request_id: string; image_index: number };
  const key = drawOf(trial, draw_request_id).keys[image_index];
  return key ? addressOf(origin, key) : null;
}

async function sendUpload({ params: [key = ''], request, response }: Call) {
  await sendFile(request, response, await uploadedFile(key));
  return handled;
}

export const draws: Record<string, Endpoint> = {
  'POST /draw': startDraw,
  'POST /image/body-contour': startDraw,
  'POST /image/expressions': startDraw,
  'POST /image/inpaint': startDraw,
  'POST /highres/photo': startDraw,
  'POST /ai-photo': startDraw,
  'GET /draw/process': tellProgress,
  'GET /ai-photo/process': tellProgress,
  'POST /highres': drawLarge,
  'POST /draw/share': share,
  'POST /draw/save_image_report': () => null,
  'GET /media/uploads/*': sendUpload,
};
