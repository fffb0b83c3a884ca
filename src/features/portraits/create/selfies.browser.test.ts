import { expect, test } from 'vitest';
import { imagesDirectory, initAppDirectories } from '../../../data/directories';
import { files } from '../../../platform/files';
import { mainAction, type Selfie, Selfies } from './selfies';

async function photo(name: string): Promise<File> {
  const answer = await fetch(`/assets/images/${name}`);
  return new File([await answer.blob()], name);
}

const facesOnDisk = async () => (await files.list(imagesDirectory())).filter(({ name }) => name.startsWith('o_'));

test('each photo is looked at; only cut-out faces are written, and none stays without a profile', async () => {
  await initAppDirectories();
  const selfies = new Selfies();
  const person = await photo('history_sample36.jpg');
  const problem = await selfies.add([
    person,
    await photo('img_t2v_good_sample.webp'),
    new File(['?'], 'a.jpg'),
    person,
  ]);
  expect(selfies.photos.value.map(({ fault }) => fault)).toEqual([undefined, 'noFaces', undefined]);
  expect(problem).toBeInstanceOf(Error);
  expect(await facesOnDisk()).toHaveLength(2);

  await selfies.remove(selfies.photos.value[0] as Selfie);
  expect(await facesOnDisk()).toHaveLength(1);
  selfies.dispose();
  await expect.poll(facesOnDisk).toEqual([]);
});

const good: Selfie = { path: 'good' };
const bad: Selfie = { path: 'bad', fault: 'noFaces' };
test.each([
  ['no photo', [], 'pick'],
  ['refused ones', [bad, bad], 'pick'],
  ['one good one', [bad, good], 'create'],
  ['nine refused ones', Array(9).fill(bad), undefined],
])('with %s the button can: %s', (_, photos, action) => {
  expect(mainAction(photos)).toBe(action);
});
