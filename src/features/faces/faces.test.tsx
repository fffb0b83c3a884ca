import { expect, test, vi } from 'vitest';
import { initAppDirectories } from '../../data/directories';
import { files } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import { renderPage } from '../../ui/test-page';
import { FaceDrawPanel } from './FaceDrawPanel';
import { FaceList } from './face-list';

test('a new face comes first and is chosen; without one, the demo face is drawn', async () => {
  await initAppDirectories();
  const onFaceChosen = vi.fn();
  const screen = await renderPage(() => <FaceDrawPanel onFaceChosen={onFaceChosen} />);
  const face = (name: string) => screen.getByRole('button', { name });
  await expect.element(face('Demo')).toHaveAttribute('aria-pressed', 'true');
  await expect.element(face('Edit')).not.toBeInTheDocument();
  await face('Generate').click();
  await vi.waitFor(() =>
    expect(onFaceChosen).toHaveBeenCalledWith(expect.stringContaining('img_diy_lab_face_demo.png')),
  );

  const list = new FaceList();
  await list.load();
  for (const colour of ['red', 'blue']) {
    await list.add(
      await pictures.draw({ width: 3, height: 4 }, (context) => {
        context.fillStyle = colour;
        context.fillRect(0, 0, 3, 4);
      }),
    );
    expect(list.selected.peek()).toBe(list.faces.peek()[0]);
  }
  const [newest, older, demo] = list.faces.peek();
  expect([newest?.asset, older?.asset, demo?.asset]).toEqual([undefined, undefined, expect.any(String)]);

  list.select(older);
  if (older) await list.remove(older);
  expect(list.selected.peek()).toBe(demo);
  await list.load();
  expect(list.faces.peek().map(({ id }) => id)).toEqual([newest?.id, demo?.id]);

  list.select(list.faces.peek()[0]);
  if (newest) await files.remove(newest.localPath);
  expect(await list.take()).toBeUndefined();
  expect(list.selected.peek()?.asset).toBeDefined();
});
