/*
 * Starts drawings, tells how far they are and serves their pictures. `startDraw` turns a request
 * into a plan and a `Draw`; later requests name it by its id, and `drawOf` finds it among the jobs
 * of the trial. The plan's list of wishes sets the number of pictures. Progress, large copies and
 * sharing all read `pictures()`, so a picture can't be enlarged or shared before it is there. A
 * large copy is a `Draw` too, kept in the map of its source.
 */
import { join } from 'node:path';
import { int, record, required, text } from '../../src/common/record.ts';
import { TemplateId } from '../../src/data/codes.ts';
import { type Call, type Endpoint, handled } from '../call.ts';
import { templates } from '../content/templates.ts';
import { dressUpOptions, hairOptions, makeupOptions, muscleOptions } from '../content/tool-options.ts';
import type { Trial } from '../control.ts';
import { ApiFailure, sendFile } from '../http.ts';
import { refuseWhenBusy } from '../jobs.ts';
import { Drawing, type DrawPlan, type StoredPicture } from '../pictures/drawing.ts';
import type { Wishes } from '../pictures/order.ts';
import { isDrawnAnew } from '../pictures/recipes.ts';
import { picturesFolder } from '../storage.ts';
import { type DrawRequest, drawRequest, promptOf, wishesOf } from './draw-request.ts';
import { PictureJob } from './picture-job.ts';
import { sharePage } from './shared-pages.ts';
import { uploadedFile, uploadedPicture } from './uploads.ts';

class Draw extends PictureJob {
  /**
   * Read once from the prompt: with `#veil` in it, the picture at place 1, the second, is flagged
   * as sensitive.
   */
  readonly #veilsSecond: boolean;
  /** By the place of the picture and the kind of copy. */
  readonly largeCopies = new Map<string, Draw>();

  constructor(
    trial: Trial,
    prompt: string,
    readonly drawing: Drawing,
  ) {
    super(trial, prompt, drawing, drawing.plan.wishes.length);
    this.#veilsSecond = prompt.includes('#veil');
  }

  /** What can be shown, in its order. */
  pictures({ draw_status } = this.state()): StoredPicture[] {
    const { photos, wishes } = this.drawing.plan;
    // With `isPlayed` the first photo stands in for each picture, and not before the status is
    // SUCCEED: three wishes then give the same photo three times. Otherwise the finished pictures
    // are given, whatever the status.
    if (!this.isPlayed) return this.drawing.finished;
    return draw_status === 'SUCCEED' && photos[0] ? wishes.map(() => photos[0] as StoredPicture) : [];
  }

  isSensitive(place: number): boolean {
    return this.#veilsSecond && place === 1;
  }
}

const drawsOf = (trial: Trial) => [...trial.jobs.values()].filter((job) => job instanceof Draw);

/** More than any template asks for. */
const mostPictures = 20;
/** How many pictures come from what has no template; one where nothing is said. */
const usualCounts: Record<string, number> = { '/image/body-contour': 4, '/image/inpaint': 4 };
/** What the magic brush paints with. They are no templates of their own. */
const brushes = [401, 402, 403];
const known = [...templates, ...hairOptions, ...muscleOptions, ...dressUpOptions, ...makeupOptions];

function countOf({ count, template }: DrawRequest, path: string): number {
  if (count < 0 || count > mostPictures) throw new ApiFailure(400, `draw_num: 0 to ${mostPictures} expected`);
  const shown = brushes.includes(template) ? TemplateId.magicBrush : template;
  // The address goes before the template, and 0 counts as not said: `/image/inpaint` gives 4
  // without `draw_num` and 2 when 2 is asked for. A template that is not in `known` gives 1.
  const usual = usualCounts[path] ?? known.find(({ model_id }) => model_id === shown)?.generate_count;
  return count || Number(usual ?? 1);
}

const addressOf = (origin: string, { path }: StoredPicture) => `${origin}/media/${path}`;

const drawOf = (trial: Trial, id: string): Draw => {
  const job = trial.jobs.get(id);
  if (job instanceof Draw) return job;
  throw new ApiFailure(404, 'There is no such drawing.', 40006);
};

function answerOf(draw: Draw, origin: string) {
  // Taken once and handed on, so that status and pictures in one answer belong to the same moment.
  const state = draw.state();
  const addresses = draw.pictures(state).map((picture) => addressOf(origin, picture));
  const flags = addresses.map((_, place) => (draw.isSensitive(place) ? 1 : 0));
  return {
    draw_request_id: draw.id,
    draw_num: draw.count,
    generated_image_address: addresses[0],
    generated_image_addresses: addresses,
    image_nsfw_flag: flags,
    image_nsfw_flag_v2: flags,
    ...state,
  };
}

/** What is to be drawn: what the template or, where there is none, the address stands for. */
function planOf(path: string, request: DrawRequest, language: string | undefined): DrawPlan {
  // A list of keys wins over single ones, and the cropped picture over the whole photo; with none
  // of them the list of photos is empty. The same `Wishes` object stands at each place, so it must
  // be copied before a change, as `largeCopy` does.
  const { template, keys, key, photoKey, maskKey, garmentKey } = request;
  const single = key ?? photoKey;
  const wishes = wishesOf(request, language);
  return {
    recipe: path === '/draw' ? String(template) : path,
    photos: (keys.length || single === undefined ? keys : [single]).map(uploadedPicture),
    mask: maskKey === undefined ? undefined : uploadedPicture(maskKey),
    garment: garmentKey === undefined ? undefined : uploadedPicture(garmentKey),
    wishes: Array.from({ length: countOf(request, path) }, () => wishes),
  };
}

/** How many pictures were already asked for from the same photo. New ones go on from there, so that none comes twice. */
function countEarlier(trial: Trial, { recipe, photos }: DrawPlan): number {
  // Two draws without a photo count as alike if their recipes agree. Earlier draws of 4 and 2
  // pictures give 6.
  const alike = drawsOf(trial).filter(
    ({ drawing: { plan } }) => plan.recipe === recipe && plan.photos[0]?.path === photos[0]?.path,
  );
  return alike.reduce((sum, { count }) => sum + count, 0);
}

const startDraw =
  (path: string): Endpoint =>
  ({ trial, body, request: { headers } }) => {
    // The order matters: a count out of range fails before the busy check, and that check comes
    // before `new Draw`, so a refusal starts no job. `countEarlier` runs before the constructor,
    // which keeps the new draw out of its own sum.
    const request = drawRequest.read(body);
    const plan = planOf(path, request, headers['accept-language']);
    const prompt = promptOf(request);
    refuseWhenBusy(prompt);
    const draw = new Draw(trial, prompt, new Drawing(plan, countEarlier(trial, plan)));
    return draw.firstAnswer(2);
  };

/**
 * Holds the request until `news()` resolves and reads the state after that, so the answer carries
 * what has changed.
 */
async function tellProgress({ trial, query, origin }: Call) {
  const draw = drawOf(trial, query.get('draw_request_id') ?? '');
  await draw.news();
  return answerOf(draw, origin);
}

/** The large copy of a drawn picture, a draw of its own. The same values start it and ask for it. */
function drawLarge({ trial, query, origin }: Call) {
  const source = drawOf(trial, query.get('draw_request_id') ?? '');
  // A missing `image_index` becomes 0, the first picture; what is no number becomes NaN, finds
  // nothing and ends in the 404.
  const place = Number(query.get('image_index'));
  const picture = source.pictures()[place];
  if (!picture) throw new ApiFailure(404, 'There is no such picture.', 40006);
  const kind = Number(query.get('highres_type'));
  // Place 1 with kind 2 is kept as `1 2`. The first call starts the copy; later ones with the same
  // values find it and get its present state without a wait.
  const name = `${place} ${kind}`;
  const large = source.largeCopies.get(name) ?? new Draw(trial, '', largeCopy(source.drawing, place, picture, kind));
  source.largeCopies.set(name, large);
  const answer = answerOf(large, origin);
  // Who asks again after a failure wants a new attempt.
  if (answer.draw_status === 'FAILED') source.largeCopies.delete(name);
  return { status: answer.draw_status, ...answer };
}

function largeCopy(drawing: Drawing, place: number, picture: StoredPicture, highResType: number): Drawing {
  const { recipe, wishes } = drawing.plan;
  // Recipes that are drawn anew are left to `enlarged`. For the others the drawn picture becomes
  // the photo of a new plan with one wish, in which the size once asked for no longer holds.
  if (isDrawnAnew(recipe)) return drawing.enlarged(place);
  const wish = { ...(wishes[place] as Wishes), highResType, size: undefined };
  return new Drawing({ recipe: '/highres', photos: [picture], wishes: [wish] });
}

const drawnPicture = record({ id: required('draw_request_id', text), index: required('image_index', int) });

async function share({ trial, body, origin }: Call) {
  const { id, index } = drawnPicture.read(body);
  const draw = drawOf(trial, id);
  const picture = draw.pictures()[index];
  // The photo of a large copy can be a drawn picture, so `firstOf` goes back one step, to the draw
  // whose map holds the copy.
  const [photo] = firstOf(trial, draw).drawing.plan.photos;
  // An index without a picture, or a draw without a photo, gives null and no failure; an unknown
  // id still ends in the 404 of `drawOf`.
  return picture && photo ? `${origin}${await sharePage(`${id}-${index}`, photo.path, picture.path)}` : null;
}

/** Of a large copy, the draw that it was made from. */
const firstOf = (trial: Trial, draw: Draw): Draw =>
  drawsOf(trial).find(({ largeCopies }) => [...largeCopies.values()].includes(draw)) ?? draw;

async function sendUpload({ params: [key = ''], request, response }: Call) {
  await sendFile(request, response, await uploadedFile(key));
  return handled;
}

async function sendPicture({ params: [name = ''], request, response }: Call) {
  // Hex digits and hyphens, then `.jpg`: a name with a slash or `..` ends here and does not reach
  // `join`.
  if (!/^[0-9a-f-]+\.jpg$/.test(name)) throw new ApiFailure(404, 'There is no such picture.');
  await sendFile(request, response, join(await picturesFolder(), name));
  return handled;
}

/**
 * Each path becomes a `POST` endpoint and, apart from `/draw`, also the recipe of its plans.
 */
const starts = ['/draw', '/image/body-contour', '/image/expressions', '/image/inpaint', '/highres/photo'];

export const draws: Record<string, Endpoint> = {
  ...Object.fromEntries(starts.map((path) => [`POST ${path}`, startDraw(path)])),
  'GET /draw/process': tellProgress,
  'POST /highres': drawLarge,
  'POST /draw/share': share,
  'POST /draw/save_image_report': () => null,
  'GET /media/uploads/*': sendUpload,
  'GET /media/pictures/*': sendPicture,
};
