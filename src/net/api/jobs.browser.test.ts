/*
 * Checks which requests the calls for jobs, share links and face profiles send, and how they take
 * the answers. Most tests script one answer for a path, make the call, and then look at the
 * recorded request or at the result. The last test scripts nothing and takes a profile through
 * upload, creation, listing and deletion.
 */
import { beforeEach, expect, test } from 'vitest';
import { backend } from '../../../tests/backend';
import { packageInfo } from '../../platform/package-info';
import { uploadFile } from '../uploader';
import { fetchDrawShareLink, postChatEdit, postDrawRequest, postToolDraw, requestHighRes } from './drawing';
import { postRenderImage, postRenderMultiImage, postRenderVideo } from './rendering';
import { createAiProfile, deleteAiProfile, fetchAiProfiles } from './users';

const app = { package_name: packageInfo.packageName, version: packageInfo.version };
/**
 * Width and height differ, so a body that swaps them fails.
 */
const photo = { modelId: 101, imageKey: 'k', width: 3, height: 4, strength: 50, prompt: '', forceDefaultPose: false };
/**
 * The size is 1 by 1 because postToolDraw sends that for every picture, next to free_size.
 */
const tool = { model_id: 7, cropped_image_key: 'k', free_size: true, cropped_width: 1, cropped_height: 1, ...app };
/**
 * The empty imageKey means a clip from text alone; it is expected in the body as an empty string,
 * not left out.
 */
const clip = { modelId: '30013', orderId: 'o', imageKey: '' };
const picture = { model_id: '30013', cropped_image_key: '', cropped_video_key: '', order_id: 'o' };
/**
 * The token's value isn't known beforehand, but it must be there: a failed getToken drops the
 * field and the render cases with it.
 */
const token = { device_token: expect.any(String) };

beforeEach(() => backend.reset());

// Fields that are undefined vanish from the JSON, so the expected bodies leave them out. In the
// first case a style without a theme gives no diy_config and a false freeSize is dropped, while
// drawNum 0 stays. Chat edits cut 3.9 and 4.2 down to 3 and 4. postRenderImage sends its length of
// 4 as the extra duration and keeps video_duration at 8, and postRenderVideo turns 12,000 into
// 12,000,000.
test.each<[string, () => Promise<unknown>, object]>([
  [
    '/draw',
    () => postDrawRequest({ ...photo, styleId: 's', freeSize: false, drawNum: 0 }),
    {
      model_id: 101,
      cropped_image_key: 'k',
      cropped_width: 3,
      cropped_height: 4,
      force_default_pose: false,
      ext_args: { imagine_value2: 50, custom_prompt: '' },
      draw_num: 0,
      ...app,
    },
  ],
  ['/draw', () => postToolDraw({ modelId: 7, imageKey: 'k', maskKey: 'm' }), { ...tool, cropped_mask_key: 'm' }],
  [
    '/draw',
    () => postToolDraw({ modelId: 7, imageKey: 'k', prompt: 'p' }),
    { ...tool, ext_args: { custom_prompt: 'p' } },
  ],
  [
    '/draw',
    () => postChatEdit({ modelId: 30009, imageKeys: ['a', 'b'], width: 3.9, height: 4.2, prompt: 'p' }),
    {
      model_id: 30009,
      cropped_image_keys: ['a', 'b'],
      free_size: true,
      cropped_width: 3,
      cropped_height: 4,
      ext_args: { custom_prompt: 'p', model: 'gemini-2.5-flash-image' },
      ...app,
    },
  ],
  ['/render', () => postRenderMultiImage(clip), { ...picture, video_duration: 4, extra_params: {}, ...token }],
  [
    '/render',
    () => postRenderMultiImage({ ...clip, length: 8, prompt: 'p', musicUrl: 'm' }),
    { ...picture, video_duration: 8, prompt: 'p', extra_params: { background_music_url: 'm' }, ...token },
  ],
  [
    '/render',
    () => postRenderImage({ ...clip, length: 4, isSingleImage: true }),
    { ...picture, video_duration: 8, extra_params: { single_image: true, duration: 4 }, ...token },
  ],
  [
    '/render',
    () => postRenderVideo({ modelId: '5', orderId: 'o', videoKey: 'v', duration: 12_000, width: 720, height: 1280 }),
    {
      model_id: '5',
      cropped_video_key: 'v',
      video_duration: 12_000_000,
      fps: 30,
      extra_params: {},
      cropped_width: 720,
      cropped_height: 1280,
      order_id: 'o',
      ...token,
    },
  ],
])('asks %s for a job: %s', async (path, start, body) => {
  // The text can't be read as a job, so each start rejects, but only after its request has been
  // recorded.
  await backend.answer({ path, status: 200, body: 'no job' });
  await expect(start()).rejects.toMatchObject({ kind: 'unreadable' });
  // A list with a single body also shows that an unreadable answer isn't tried again, though
  // postDrawRequest and the render calls allow two attempts.
  expect((await backend.requests(path)).map((request) => request.body)).toEqual([body]);
});

test('asks for the large version in the address alone', async () => {
  await backend.answer({ path: '/highres', status: 500 });
  await expect(requestHighRes('d', 1, 2)).rejects.toMatchObject({ kind: 'badResponse' });
  const [request] = await backend.requests('/highres');
  const { package_name } = app;
  // Query values arrive as text, hence '1' and '2' for the numbers passed in.
  expect(request?.query).toMatchObject({ draw_request_id: 'd', image_index: '1', highres_type: '2', package_name });
  expect(request?.body).toBeUndefined();
});

test.each([
  ['https://a.example/b', 'https://a.example/b'],
  ['"https://a.example/b"', 'https://a.example/b'],
  ['', undefined],
  ['null', undefined],
  ['<h1>Log in</h1>', 'no link'],
  ['{"link": 1}', 'no link'],
])('takes %j for the link %j', async (body, link) => {
  await backend.answer({ path: '/draw/share', status: 200, body });
  // The catch gives a rejected call a value of its own, which keeps an unreadable answer apart
  // from undefined, the result for an empty or null one.
  expect(await fetchDrawShareLink('d', 0).catch(() => 'no link')).toBe(link);
});

// This id is above 2^53, so parsing it as a JSON number would round it to 1234567890123456800; it
// has to stay text all the way.
test('takes a plain number for the name of a face profile', async () => {
  await backend.answer({ path: '/users/ai_profiles', status: 200, body: '1234567890123456789' });
  expect(await createAiProfile('female', [])).toBe('1234567890123456789');
});

test('makes, lists and deletes a face profile', async () => {
  const key = await uploadFile(new File(['selfie'], 'selfie.jpg'));
  const id = await createAiProfile('female', [key, key, key]);
  expect(await fetchAiProfiles()).toContainEqual(expect.objectContaining({ id, gender: 'female', isDemo: false }));
  await deleteAiProfile(id);
  expect((await fetchAiProfiles()).map((profile) => profile.id)).not.toContain(id);
});
