import { access } from 'node:fs/promises';
import { type Infer, int, listOf, optional, record, required, text } from '../../src/common/record.ts';
import { type Call, type Endpoint, handled } from '../call.ts';
import type { Trial } from '../control.ts';
import { ApiFailure, sendFile } from '../http.ts';
import { Job, refuseWhenBusy } from '../jobs.ts';
import { uploadedFile } from './uploads.ts';

/** What the different kinds of drawings have to do with their pictures and words. */
const drawRequest = record({
  key: optional('cropped_image_key', text),
  keys: optional('cropped_image_keys', listOf(text), []),
  photoKey: optional('image_key', text),
  count: optional('draw_num', int, 0),
  prompt: optional('prompt', text, ''),
  more: optional('ext_args', record({ prompt: optional('custom_prompt', text) })),
  profiles: optional('profile_ids', listOf(text), []),
  templates: optional('model_ids', listOf(int), []),
});

/** So far the result of every drawing is the picture that it began with. */
class Draw extends Job {
  readonly keys: string[];

  constructor(trial: Trial, request: Infer<typeof drawRequest>, prompt: string) {
    const face = trial.profiles.find(({ id }) => id === request.profiles[0])?.faceKey;
    const key = request.key ?? request.keys[0] ?? request.photoKey ?? face;
    super('draw', trial, prompt, { inLine: 0, work: 2 }, async () => access(await uploadedFile(key ?? '')));
    this.keys = key ? Array(request.templates.length || request.count || 1).fill(key) : [];
  }
}

/** More than any template asks for. */
const mostPictures = 20;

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
  const request = drawRequest.read(body);
  if (request.count < 0 || request.count > mostPictures) {
    throw new ApiFailure(400, `draw_num: 0 to ${mostPictures} expected`);
  }
  const prompt = request.more?.prompt ?? request.prompt;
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

const drawnPicture = record({ id: required('draw_request_id', text), index: required('image_index', int) });

function share({ trial, body, origin }: Call) {
  const { id, index } = drawnPicture.read(body);
  const key = drawOf(trial, id).keys[index];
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
