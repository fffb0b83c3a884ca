/*
 * Exercises the backend over real HTTP: `handle` answers in a server on a free local port, and the
 * tests call it with fetch and read most answers through the codecs that the app itself uses. All
 * tests share one data folder and, unless they send another, one cookie. The speed, scripted jobs
 * and scripted answers are set through `/__control` paths and outlive the call that set them, so a
 * test sets what it needs before it orders anything. Clips are really made and then examined with
 * ffmpeg and sharp.
 */
import { createHash, randomUUID } from 'node:crypto';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import sharp from 'sharp';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { type Codec, int, listOf, text } from '../src/common/record.ts';
import { drawModel } from '../src/data/draw-model.ts';
import { homeConfig } from '../src/data/home-config.ts';
import {
  aiProfile,
  bodyContourOption,
  diyLabConfig,
  drawProcessResponse,
  expressionOption,
  highResResponse,
  renderCreated,
  searchConfig,
  videoRenderStatus,
  videoTemplateItem,
} from '../src/net/api/answers.ts';
import { remoteConfigEnvelope } from '../src/net/remote-config-record.ts';
import { runFfmpeg } from './clips/ffmpeg.ts';
import { handle } from './handler.ts';

let server: Server;
let address: string;
/**
 * Goes with each request that brings no cookie of its own. A test that sends another one plays a
 * second caller, who needs a speed setting of its own.
 */
const cookie = `trial=${randomUUID()}`;

const data = mkdtempSync(join(tmpdir(), 'backend-'));

beforeAll(async () => {
  // The imports have run before this line, so the folder counts only where the variable is read
  // during use and not while a module loads.
  process.env.BACKEND_DATA = data;
  server = createServer(async (request, response) => {
    // What `handle` leaves unanswered gets 418, a status that no test expects. So a 404 in these
    // tests comes from the backend itself and not from an address that nobody took.
    if (!(await handle(request, response))) response.writeHead(418).end();
  });
  // Port 0 lets the system choose a free one, which can be read only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, resolve));
  address = `http://localhost:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  // Fetch keeps connections open for further requests, and the event stream is a long one; they
  // are cut here rather than waited for.
  server.closeAllConnections();
  rmSync(data, { recursive: true });
});

/**
 * Takes a path or a whole address, since answers contain whole ones. The headers of a test come
 * last and so can replace the cookie; they must be a plain object, because a `Headers` instance
 * would spread to nothing.
 */
const ask = (path: string, options: RequestInit = {}) =>
  fetch(path.startsWith('http') ? path : address + path, { ...options, headers: { cookie, ...options.headers } });
/**
 * Without a body, `JSON.stringify` gives undefined and nothing is sent. No content type for JSON
 * is needed: `readBody` tries to parse whatever isn't a form.
 */
const post = (path: string, body?: unknown) => ask(path, { method: 'POST', body: JSON.stringify(body) });
/**
 * Doesn't look at the status, so an answer that reports a failure reaches the codec as well.
 */
const read = async <T>(codec: Codec<T>, answer: Promise<Response>): Promise<T> =>
  codec.read(await (await answer).json());

/**
 * Uploads in the two steps of the app: it announces the digest and the ending, then sends a form
 * with the fields it was given. Gives the key under which other requests name the file. The name
 * needs a dot, since the ending is cut from there: `photo.JPG` announces `.JPG`.
 */
async function upload(bytes: Uint8Array<ArrayBuffer>, name: string): Promise<string> {
  const hash = createHash('sha1').update(bytes).digest('hex');
  const credential = await (
    await ask(`/app_token/v2?cropped_image_hash=${hash}${name.slice(name.indexOf('.'))}`)
  ).json();
  // The host says where the form goes; everything else in the credential has to travel in it.
  const { upload_host, ...fields } = credential;
  const form = new FormData();
  // The fields keep the order of the credential and stand before the file. The test of the log
  // relies on this when it looks for the key in first place.
  for (const [field, value] of Object.entries(fields)) form.append(field, String(value));
  form.append('file', new File([bytes], name));
  expect((await ask(upload_host, { method: 'POST', body: form })).status).toBe(200);
  return credential.key;
}

describe('lists and configuration', () => {
  const templates = listOf(drawModel);
  it.each<[string, Codec<unknown>]>([
    ['/config/v4', homeConfig],
    ['/config/user_personalized_pool', listOf(int)],
    ['/config/filter/count?model_id=101', int],
    ['/config/sora/template', listOf(videoTemplateItem)],
    ['/nsfw_words', listOf(text)],
    ['/filter_search', searchConfig],
    ['/config/search_filter?content=neon', listOf(int)],
    ['/config/diy', diyLabConfig],
    ['/config/v3/ai_hair', templates],
    ['/config/v3/ai_muscle', templates],
    ['/config/v3/ai_dress_up', templates],
    ['/config/v3/ai_makeup', templates],
    ['/config/body-contour', listOf(bodyContourOption)],
    ['/config/expression', listOf(expressionOption)],
  ])('%s is what the app expects', async (path, codec) => {
    // The codec does the real checking. Beyond that an empty list passes, while a count of 0 would
    // not.
    expect(await read(codec, ask(path))).toBeTruthy();
  });

  it('leads from the home document to the templates, with whole addresses', async () => {
    const { modelUrl } = await read(homeConfig, ask('/config/v4'));
    // `modelUrl` may be a path or a whole address, as `ask` takes both.
    const [first] = await read(templates, ask(modelUrl));
    expect(first?.compositeUrl).toMatch(`${address}/media/`);
  });
});

describe('uploads', () => {
  it('keeps a file under its key and refuses one that is not as announced', async () => {
    // The random part gives bytes, and so a digest, that no earlier upload had.
    const bytes = new TextEncoder().encode(`a file ${randomUUID()}`);
    const key = await upload(bytes, 'photo.JPG');
    expect(await (await ask(`/media/uploads/${key}`)).text()).toBe(new TextDecoder().decode(bytes));

    // Announces forty zeros as the digest and then sends bytes with another one. The upload must
    // be refused, and nothing may be left under the announced key.
    const other = await (await ask(`/app_token/v2?cropped_image_hash=${'0'.repeat(40)}.jpg`)).json();
    const form = new FormData();
    form.append('key', other.key);
    form.append('credential', other.credential);
    form.append('file', new File([bytes], 'photo.jpg'));
    expect((await ask(other.upload_host, { method: 'POST', body: form })).status).toBe(400);
    expect((await ask(`/media/uploads/${other.key}`)).status).toBe(404);
  });

  it('notes a form in the log, its files by size and digest', async () => {
    const bytes = new Uint8Array(3_000_000).fill(7);
    const key = await upload(bytes, 'clip.mp4');
    const log = await (await ask('/__control/requests')).json();
    // The last entry is the upload, although the log was asked for after it: reading the log must
    // not add an entry in front of the answer.
    expect(log.at(-1)).toMatchObject({ method: 'POST', path: '/upload' });
    expect(log.at(-1).body.at(0)).toEqual({ name: 'key', value: key });
    // A `File` made without a type is sent as `application/octet-stream`.
    const file = { name: 'file', file: 'clip.mp4', type: 'application/octet-stream', size: 3_000_000 };
    // The key starts with the 40 hex digits of the SHA-1, so the digest in the log can be compared
    // with it.
    expect(log.at(-1).body.at(-1)).toEqual({ ...file, sha1: key.slice(0, 40) });
  });

  // The file has ten letters, at 0 to 9. `bytes=-2` means the last two, so 8 to 9, and `bytes=10-`
  // starts just behind the end, which gives 416 and only the full length.
  it.each([
    ['bytes=2-4', 206, 'cde', 'bytes 2-4/10'],
    ['bytes=7-', 206, 'hij', 'bytes 7-9/10'],
    ['bytes=-2', 206, 'ij', 'bytes 8-9/10'],
    ['bytes=10-', 416, '', 'bytes */10'],
  ])('sends the range %s', async (range, status, content, place) => {
    // The same bytes are uploaded for each row, so sending a known file again has to succeed too.
    const key = await upload(new TextEncoder().encode('abcdefghij'), 'letters.txt');
    const answer = await ask(`/media/uploads/${key}`, { headers: { range } });
    expect([answer.status, await answer.text(), answer.headers.get('content-range')]).toEqual([status, content, place]);
  });

  // The slashes are written as `%2f` because fetch would resolve a plain `../` before sending, and
  // the server would not get to see it.
  it.each([
    '/media/none.png',
    '/media/..%2f..%2fpackage.json',
    '/media/renders/..%2fuploads%2fx.mp4',
    '/media/uploads/x',
  ])('has no file at %s', async (path) => expect((await ask(path)).status).toBeOneOf([400, 404]));
});

/**
 * Each call makes a new `order_id`. To send the same order twice, a test has to keep the object
 * and post it again.
 */
const order = (more: object = {}) => ({
  model_id: '30013',
  cropped_image_key: '',
  cropped_video_key: '',
  video_duration: 4,
  extra_params: {},
  prompt: 'A quiet sea',
  order_id: randomUUID(),
  ...more,
});
/**
 * With scripted steps each call moves the job on by one, so the number of calls matters there.
 */
const progressOf = (id: string) => read(videoRenderStatus, ask(`/render/process?render_request_id=${id}`));

describe('clips', () => {
  it('turns an uploaded picture into a clip with sound', async () => {
    const picture = await sharp({ create: { width: 900, height: 600, channels: 3, background: '#d33' } })
      .jpeg()
      .toBuffer();
    // Comes before the order, so that the job starts at this speed.
    await post('/__control/speed', { factor: 1000 });
    const key = await upload(Uint8Array.from(picture), 'sea.jpg');
    // The prompt has 260,000 characters. `makeClip` passes its order as a single argument, for
    // which Linux allows 128 KiB, so a sentence of this length can't get there whole.
    const request = order({ cropped_image_key: key, prompt: 'A quiet sea. '.repeat(20_000) });
    const { renderRequestId: id } = await read(renderCreated, post('/render', request));
    // The same `order_id` leads to the same job, so an app that repeats its request doesn't get a
    // second clip.
    expect((await read(renderCreated, post('/render', request))).renderRequestId).toBe(id);
    let state = await progressOf(id);
    while (state.status !== 'SUCCEED') {
      // As long as the clip isn't done, the time left must stay above 0, however long the real
      // work takes.
      expect(state.progress.secondsLeft).toBeGreaterThan(0);
      await sleep(200);
      state = await progressOf(id);
    }
    // Lies inside the data folder and so goes away with it at the end.
    const folder = mkdtempSync(join(data, 'look-'));
    writeFileSync(join(folder, 'clip.mp4'), Buffer.from(await (await ask(state.videoUrl ?? '')).arrayBuffer()));
    // A frame at 3.9 seconds exists only if the clip is nearly as long as the 4 seconds ordered.
    await runFfmpeg(folder, ['-i', 'clip.mp4', '-ss', '3.9', '-frames:v', '1', 'last.png']);
    // One channel with 1000 samples a second, so that the number of samples divided by 1000 is the
    // length in seconds.
    await runFfmpeg(folder, ['-i', 'clip.mp4', '-ac', '1', '-ar', '1000', '-f', 's16le', 'sound.raw']);
    const last = await sharp(join(folder, 'last.png')).removeAlpha().raw().toBuffer({ resolveWithObject: true });
    // 900 by 600 is 3:2, and so is 1080 by 720.
    expect(last.info, 'it keeps the shape of the picture').toMatchObject({ width: 1080, height: 720 });
    const [red = 0, green = 0, blue = 0] = last.data;
    // The colour #d33 is 221, 51, 51, so red is more than four times the others. Asking for twice
    // as much leaves room for light and shade. The pixel is the one at the top left.
    expect(red, 'in whatever light').toBeGreaterThan(2 * Math.max(green, blue));
    // Copied first, because a `Buffer` may be a piece of a larger block of memory, and `.buffer`
    // would then give all of it.
    const sound = new Int16Array(Uint8Array.from(readFileSync(join(folder, 'sound.raw'))).buffer);
    // With 0 digits the length may differ by less than half a second.
    expect(sound.length / 1000).toBeCloseTo(4, 0);
    // Samples reach up to 32767; silence would stay near 0.
    expect(Math.max(...sound)).toBeGreaterThan(1000);
  });

  it.each([
    ['#fail', 'FAILED'],
    ['#unsafe', 'NSFW'],
  ])('ends a prompt with %s as %s', async (word, status) => {
    await post('/__control/speed', { factor: 10_000 });
    const { renderRequestId } = await read(renderCreated, post('/render', order({ prompt: `A sea ${word}` })));
    await sleep(5);
    expect(await progressOf(renderRequestId)).toMatchObject({ status, videoUrl: undefined });
  });

  it('goes on with a clip that it was asked for before a restart, and makes no second one of the same order', async () => {
    const request = order({ prompt: 'A sea #unsafe' });
    const { renderRequestId: id } = await read(renderCreated, post('/render', request));
    // Whoever has no such job in memory is as good as a backend that was started again.
    const headers = { cookie: `trial=${randomUUID()}` };
    // The speed set by other tests belongs to the other cookie, so the new caller sets it again.
    await ask('/__control/speed', { method: 'POST', body: JSON.stringify({ factor: 10_000 }), headers });
    const progress = (of: string) => ask(`/render/process?render_request_id=${of}`, { headers });
    await vi.waitFor(async () => expect(await read(videoRenderStatus, progress(id))).toMatchObject({ status: 'NSFW' }));
    // An unknown id has to be refused, which shows that the id above was really found.
    expect((await (await progress(randomUUID())).json()).code).toBe(40006);
    const again = ask('/render', { method: 'POST', body: JSON.stringify(request), headers });
    expect((await read(renderCreated, again)).renderRequestId).toBe(id);
  });

  it('says when the queue is full, and for how long', async () => {
    const answer = await post('/render', order({ prompt: 'A sea #busy' }));
    expect([answer.status, answer.headers.get('retry-after')]).toEqual([429, '30']);
    expect(await answer.json()).toMatchObject({ code: 40013, status: 429 });
  });

  it('gives a fresh address once the first has run out', async () => {
    // A single finished step, so the first question about the job already brings an address.
    await post('/__control/jobs', { kind: 'render', steps: [{ status: 'SUCCEED' }] });
    const { renderRequestId: id } = await read(renderCreated, post('/render', order({ prompt: 'A sea #expired' })));
    const { videoUrl: first = '' } = await progressOf(id);
    const refused = await ask(first);
    expect([refused.status, await refused.text()]).toEqual([400, expect.stringContaining('ExpiredToken')]);
    // Asking again gives another address instead of repeating the one that was refused.
    expect((await progressOf(id)).videoUrl).not.toBe(first);
  });

  it('follows the steps that a test has written', async () => {
    const steps = [
      { status: 'WAITING', in_line: 4, time_left: 50 },
      { status: 'RENDERING', process: 0.5, time_left: 9 },
      { status: 'SUCCEED', generated_video_address: null },
    ];
    await post('/__control/jobs', { kind: 'render', steps });
    const { renderRequestId: id } = await read(renderCreated, post('/render', order()));
    // Four questions for three steps: the last step stays once it is reached. The calls in the
    // list are awaited one after another, so their order is certain.
    const seen = [await progressOf(id), await progressOf(id), await progressOf(id), await progressOf(id)];
    expect(seen.map(({ status, progress, videoUrl }) => [status, progress.secondsLeft, videoUrl])).toEqual([
      ['WAITING', 50, undefined],
      ['RENDERING', 9, undefined],
      ['SUCCEED', 0, undefined],
      ['SUCCEED', 0, undefined],
    ]);
  });
});

describe('drawings and portraits', () => {
  // Asks again until the status is the expected one and gives that state. Any other status, even a
  // final one, only leads to another try until `waitFor` gives up.
  const finished = (path: string, id: string, expected = 'SUCCEED') =>
    vi.waitFor(async () => {
      const state = await read(drawProcessResponse, ask(`${path}?draw_request_id=${id}`));
      expect(state.status).toBe(expected);
      return state;
    });

  it('draws, enlarges and shares a picture', async () => {
    await post('/__control/speed', { factor: 10_000 });
    // These bytes are no real picture, so drawing has to work without decoding them.
    const key = await upload(new TextEncoder().encode('a picture'), 'photo.png');
    const order = { model_id: 101, cropped_image_key: key, ext_args: { custom_prompt: 'A sea #veil' } };
    const started = await read(drawProcessResponse, post('/draw', order));
    const query = `draw_request_id=${started.drawRequestId}`;
    const { imageUrls = [], sensitiveFlags } = await finished('/draw/process', started.drawRequestId);
    // The order names no number of pictures and gets four; `#veil` marks the second as sensitive.
    expect([imageUrls.length, sensitiveFlags]).toEqual([4, [0, 1, 0, 0]]);
    expect((await ask(imageUrls[0] ?? '')).status).toBe(200);
    // The same request starts the enlarging and asks how far it is, so it can be repeated until it
    // succeeds.
    const large = () => read(highResResponse, post(`/highres?${query}&image_index=0&highres_type=2`));
    await vi.waitFor(async () => expect(await large()).toMatchObject({ status: 'SUCCEED', imageUrl: imageUrls[0] }));
    const share = { draw_request_id: started.drawRequestId, image_index: 0 };
    const page = await (await ask(await read(text, post('/draw/share', share)))).text();
    expect([page.includes(`/media/uploads/${key}`), (await ask('/shared/..%2f..%2fpackage')).status]).toEqual([
      true,
      404,
    ]);
  });

  it('fails for a picture that was never uploaded', async () => {
    await post('/__control/speed', { factor: 10_000 });
    // The order itself is accepted and gets an id; only the job fails.
    const { drawRequestId } = await read(drawProcessResponse, post('/draw', { cropped_image_key: '../../package' }));
    expect((await finished('/draw/process', drawRequestId, 'FAILED')).imageUrls).toEqual([]);
  });

  it('learns a person, makes portraits of them and forgets them', async () => {
    const key = await upload(new TextEncoder().encode('a face'), 'face.jpg');
    const id = await read(text, post('/users/ai_profiles', { gender: 'female', face_image_keys: [key] }));
    // Shows demo people as true and others by their id, so that the order can be compared. It
    // counts on no other test leaving a profile under this cookie.
    const people = async () =>
      (await read(listOf(aiProfile), ask('/users/ai_profiles'))).map((one) => one.isDemo || one.id);
    expect(await people()).toEqual([id, true, true]);
    const batch = await read(drawProcessResponse, post('/ai-photo', { profile_ids: [id], model_ids: [241, 242] }));
    // Deleted while the batch is under way, which must still deliver: one person in two styles
    // makes two pictures.
    await ask(`/users/ai_profiles/${id}`, { method: 'DELETE' });
    expect(await people()).toEqual([true, true]);
    const { imageUrls = [] } = await finished('/ai-photo/process', batch.drawRequestId);
    expect([imageUrls.length, (await ask(imageUrls[1] ?? '')).status]).toEqual([2, 200]);

    // Whoever has no such job in memory is as good as a backend that was started again.
    const headers = { cookie: `trial=${randomUUID()}` };
    await ask('/__control/speed', { method: 'POST', body: JSON.stringify({ factor: 10_000 }), headers });
    const query = `draw_request_id=${batch.drawRequestId}`;
    const again = await read(drawProcessResponse, ask(`/ai-photo/process?${query}`, { headers }));
    expect([again.drawRequestId, again.drawNum]).toEqual([batch.drawRequestId, 2]);
  });

  // Style 101 is the one that `/draw` is given above; here it is refused.
  it.each([
    ['a profile that is gone', { profile_ids: ['gone'], model_ids: [241] }, 404],
    ['a style for photos', { profile_ids: ['demo-lia'], model_ids: [101] }, 400],
    ['nothing', { profile_ids: ['demo-lia'], model_ids: [] }, 400],
  ])('makes no portraits of %s', async (_, body, status) => {
    expect((await post('/ai-photo', body)).status).toBe(status);
  });

  it('says that it does not know a set', async () => {
    const answer = await ask(`/ai-photo/process?draw_request_id=${randomUUID()}`);
    expect([answer.status, (await answer.json()).code]).toEqual([404, 40006]);
  });
});

it('greets who opens the event stream, sends the configuration, how clips end and what a test says', async () => {
  const decoder = new TextDecoder();
  const stream = (await ask('/config/Harvolk/sse')).body?.getReader();
  // Everything heard so far is kept, so a message that came early can still be found later.
  let heard = '';
  /** The first message with these words. */
  async function message(words: string) {
    for (;;) {
      // Takes only messages that the blank line has ended. One that has come in halfway isn't
      // matched and is looked at again after the next read.
      const found = heard.match(/(?<=data: ).+(?=\n\n)/g)?.find((text) => text.includes(words));
      if (found) return JSON.parse(found);
      heard += decoder.decode((await stream?.read())?.value);
    }
  }
  expect(await message('connect')).toEqual({ type: 'connect' });
  expect(remoteConfigEnvelope.read((await message('config_code')).data).config.initialModelId).toBe('-1');
  await post('/__control/speed', { factor: 1000 });
  const request = { method: 'POST', body: JSON.stringify(order({ prompt: '#fail' })) };
  const { renderRequestId: id } = await read(
    renderCreated,
    ask('/render', { ...request, headers: { 'Accept-Language': 'fr' } }),
  );
  const data = { render_request_id: id, draw_status: 'FAILED' };
  const title = 'Votre vidéo n’a pas pu être créée';
  expect(await message(id)).toEqual({ type: 'push', data: { title, data } });
  await post('/__control/stream', { type: 'config', data: 5 });
  // The configuration sent at the start is no match for a search by type alone, so the end of the
  // new message is looked for.
  expect(await message('5}')).toEqual({ type: 'config', data: 5 });
  await stream?.cancel();
});

// The fields a row does give are there to get the check as far as the one named in the message.
it.each([
  ['/render', { model_id: 30013, order_id: 'a', video_duration: 4 }, 'model_id: a text expected, found number'],
  ['/render', { model_id: '30013', order_id: 'a', video_duration: 0 }, 'video_duration: more than 0 expected'],
  ['/users/ai_profiles', { gender: 'female' }, 'face_image_keys: a list is missing'],
  ['/draw', { cropped_image_key: 'a', draw_num: 1e9 }, 'draw_num: 0 to 20 expected'],
])('says what is wrong with a request to %s', async (path, body, message) => {
  const answer = await post(path, body);
  expect([answer.status, await answer.json()]).toEqual([400, { status: 400, message }]);
});

it('lets a test script the next answers', async () => {
  // Holds for two requests; the third gets the usual answer again.
  await post('/__control/answers', { path: '/nsfw_words', times: 2, status: 503, body: { message: 'closed' } });
  const statuses = [await ask('/nsfw_words'), await ask('/nsfw_words'), await ask('/nsfw_words')];
  expect(statuses.map(({ status }) => status)).toEqual([503, 503, 200]);
});
