import { beforeAll, expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { clearSettings } from '../../../tests/settings';
import { secondAnalytics } from '../../platform/analytics';
import { pictures } from '../../platform/pictures';
import { dismissAllToasts, ToastLayer } from '../../ui/toasts';
import { decodePhoto } from '../decode-photo';
import { bodyCheckFor, faceCheck } from './photo-checks';

const sent = vi.spyOn(secondAnalytics, 'track');
const open = (name: string) => decodePhoto(`assets/images/${name}`);
const muscleCheck = bodyCheckFor('ai-muscle');

beforeAll(clearSettings);

test('accepts photos with a face or a person, and tells what is where', async () => {
  const photo = await open('history_sample36.jpg');
  const known = { width: 840, height: 840, nsfw: false };
  expect(await faceCheck.examine(photo)).toEqual({
    ...known,
    faces: [expect.objectContaining({ points: expect.any(Array) })],
  });
  expect(await muscleCheck.examine(photo)).toEqual({ ...known, bodies: [expect.anything()] });
  expect(sent).not.toHaveBeenCalled();

  const twice = await pictures.draw({ width: 1680, height: 840 }, (canvas) => {
    canvas.drawImage(photo, 0, 0);
    canvas.drawImage(photo, 840, 0);
  });
  expect((await faceCheck.examine(twice))?.faces).toHaveLength(2);
  await vi.waitFor(() => expect(sent).toHaveBeenCalledWith('NU_multi_face', { general_record: 1 }));
});

test('a drawn person of whom only the face is found reaches down to the lower edge', async () => {
  const content = await muscleCheck.examine(await open('history_sample2.jpg'));
  expect(content?.bodies).toEqual([expect.objectContaining({ bottom: 1600 })]);
});

test.each([
  ['face', faceCheck, 'No face detected', 'NU_nopeople_popup', 'FR'],
  ['person', muscleCheck, 'No body detected', 'NU_nobody_popup', 'AM'],
])('refuses a photo without a %s and says why', async (_, check, hint, event, position) => {
  const screen = await render(<ToastLayer />);
  expect(await check.examine(await open('img_t2v_good_sample.webp'))).toBeUndefined();
  check.explain();
  await expect.element(screen.getByRole('status')).toHaveTextContent(hint);
  await vi.waitFor(() => expect(sent).toHaveBeenCalledWith(event, { position }));
  dismissAllToasts();
});
