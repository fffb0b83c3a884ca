import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { bool, type Infer, optional, real, record, required, text } from '../../src/common/record.ts';
import { type Call, type Endpoint, handled } from '../call.ts';
import { type ClipOrder, makeClip } from '../clips/clip-maker.ts';
import { Making } from '../clips/making.ts';
import { ways } from '../clips/ways.ts';
import { clipMessages } from '../content/clip-messages.ts';
import { inLanguage } from '../content/language.ts';
import { promisedFilm } from '../content/video-samples.ts';
import type { Trial } from '../control.ts';
import { ApiFailure, sendFile } from '../http.ts';
import { Job, type JobState, refuseWhenBusy, withoutTrialWords } from '../jobs.ts';
import { keepRecord, readRecord } from '../records.ts';
import { clipsFolder, mediaFolder } from '../storage.ts';
import { uploadedFile } from './uploads.ts';

const renderRequest = record({
  /** A text, unlike the ids in drawings. */
  template: required('model_id', text),
  order: required('order_id', text),
  pictureKey: optional('cropped_image_key', text, ''),
  videoKey: optional('cropped_video_key', text, ''),
  /** Seconds; millionths of a second when a video is drawn again. */
  duration: required('video_duration', real),
  prompt: optional('prompt', text, ''),
  /** Seconds that the user has chosen, when a picture is set in motion. */
  more: optional(
    'extra_params',
    record({
      duration: optional('duration', real),
      isSingle: optional('single_image', bool, true),
      isHd: optional('hd_mode', bool, false),
      music: optional('background_music_url', text),
    }),
  ),
});
type RenderRequest = Infer<typeof renderRequest>;

class Render extends Job {
  /** The address that is given out has run out. */
  isExpired: boolean;

  constructor(
    trial: Trial,
    request: RenderRequest,
    id: string,
    private readonly language: string | undefined,
    private readonly making = announced(request),
  ) {
    const course = { inLine: 0, work: making.expected };
    super('render', trial, request.prompt, course, () => renderClip(id, request, language, making), id);
    this.isExpired = request.prompt.includes('#expired');
  }

  protected override running(seconds: number): JobState {
    return this.making.ahead === undefined ? super.running(seconds) : this.making.state;
  }

  /** Tells the user of the end, who may be elsewhere by then. Who writes the steps of a job also writes its message. */
  async tellEnd(trial: Trial): Promise<void> {
    if (this.isScripted) return;
    while (['WAITING', 'RENDERING'].includes(this.state().draw_status)) await sleep(500);
    const isReady = this.state().draw_status === 'SUCCEED';
    const { title } = inLanguage(clipMessages[isReady ? 'ready' : 'failed'], this.language);
    const data = { render_request_id: this.id, draw_status: isReady ? 'SUCCEED' : 'FAILED' };
    trial.broadcast({ type: 'push', data: { title, data } });
  }
}

/** Seconds; the app offers no more when a clip begins with a picture or a text. */
const longestClip = 8;

async function clipPath(id: string): Promise<string> {
  if (!/^[0-9a-f-]{36}$/.test(id)) throw new ApiFailure(404, 'There is no such render.', 40006);
  return join(await clipsFolder(), `${id}.mp4`);
}

/** What a clip was asked for with lies beside it. */
const requestPath = async (id: string) => `${await clipPath(id)}.json`;

/** More of a prompt neither fits on the command line that makes the clip, nor into its picture. */
const longestSentence = 10_000;

/** The file of a template's music. No other address is followed. */
function ownMusic(address = ''): string | undefined {
  const [, name] = address.match(/\/media\/music\/([a-z-]+)\.m4a$/) ?? [];
  return name && join(mediaFolder, 'music', `${name}.m4a`);
}

const secondsOf = ({ videoKey, duration, more }: RenderRequest): number =>
  videoKey ? duration / 1_000_000 : Math.min(more?.duration ?? duration, longestClip);

function announced(request: RenderRequest): Making {
  const { pictureKey, videoKey, more } = request;
  const words = promisedFilm(withoutTrialWords(request.prompt)) ? 'film' : 'words';
  const from = videoKey ? 'video' : pictureKey ? 'photo' : words;
  const [isHd, isPair] = [more?.isHd ?? false, more?.isSingle === false];
  return new Making({ from, seconds: secondsOf(request), isHd, isPair });
}

async function renderClip(
  id: string,
  request: RenderRequest,
  language: string | undefined,
  making: Making,
): Promise<void> {
  const { template, pictureKey, videoKey, more } = request;
  const prompt = withoutTrialWords(request.prompt);
  const film = pictureKey || videoKey ? undefined : promisedFilm(prompt);
  const target = await clipPath(id);
  // Made before a restart.
  if (existsSync(target)) return;
  const order: ClipOrder = {
    target,
    picture: pictureKey ? await uploadedFile(pictureKey) : undefined,
    video: videoKey ? await uploadedFile(videoKey) : undefined,
    way: ways[template],
    isPair: more?.isSingle === false,
    isHd: more?.isHd,
    music: ownMusic(more?.music),
    seconds: secondsOf(request),
    film: film && join(mediaFolder, 'films', `${film}.mp4`),
    sentence: prompt.slice(0, longestSentence),
    language,
  };
  await makeClip(order, making);
}

/** The same for an order that comes again, also after a restart. */
const idFor = (order: string): string =>
  createHash('sha256')
    .update(order)
    .digest('hex')
    .replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*/, '$1-$2-$3-$4-$5');

async function startRender({ trial, body, request: { headers } }: Call) {
  const request = renderRequest.read(body);
  if (secondsOf(request) <= 0) throw new ApiFailure(400, 'video_duration: more than 0 expected');
  refuseWhenBusy(request.prompt);
  const id = idFor(request.order);
  if (!trial.jobs.has(id)) {
    void new Render(trial, request, id, headers['accept-language']).tellEnd(trial);
    // Without the record, only a restart would end the clip.
    await keepRecord(await requestPath(id), body).catch((error) => console.error('A clip is not noted:', error));
  }
  return { render_request_id: id, draw_status: 'WAITING' };
}

/** One from before a restart goes on when somebody asks for it. */
async function findRender({ trial, query, request: { headers } }: Call): Promise<Render> {
  const id = query.get('render_request_id') ?? '';
  const known = trial.jobs.has(id) ? undefined : await readRecord(await requestPath(id));
  // Somebody else may have asked meanwhile.
  if (known && !trial.jobs.has(id)) {
    void new Render(trial, renderRequest.read(known), id, headers['accept-language']).tellEnd(trial);
  }
  const job = trial.jobs.get(id);
  if (job instanceof Render) return job;
  throw new ApiFailure(404, 'There is no such render.', 40006);
}

async function tellProgress(call: Call) {
  const { origin } = call;
  const render = await findRender(call);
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
