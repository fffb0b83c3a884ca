import { expect, test, vi } from 'vitest';
import { plainPicture } from '../../tests/picture';
import { files, type Path } from './files';
import { sheetSize } from './tile-places';
import { openTile, TileSheet } from './tiles';

const workers: Worker[] = [];
vi.stubGlobal(
  'Worker',
  class extends Worker {
    constructor(...how: ConstructorParameters<typeof Worker>) {
      super(...how);
      workers.push(this);
    }
  },
);

/** The colour of a sheet's first tile. */
function firstColour(host: HTMLElement): string {
  const sheet = host.querySelector('canvas');
  const context = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d');
  if (sheet) context?.drawImage(sheet, 100, 100, 1, 1, 0, 0, 1, 1);
  return String(context?.getImageData(0, 0, 1, 1).data.slice(0, 3));
}

test('a sheet shows the photos asked for last, also when what draws it has died', async () => {
  const photo = '/cache/white.png' as Path;
  await files.write(photo, await plainPicture(300, 300, 'white'));
  await openTile(photo);

  const host = document.body.appendChild(document.createElement('div'));
  const sheet = new TileSheet(host);
  sheet.show([undefined]);
  sheet.show([photo]);
  expect(host.querySelector('canvas')).toMatchObject(sheetSize);
  await expect.poll(() => firstColour(host)).toBe('255,255,255');
  sheet.clear();
  await expect.poll(() => firstColour(host)).toBe('0,0,0');

  workers.at(-1)?.dispatchEvent(new Event('error'));
  sheet.show([photo]);
  await expect.poll(() => firstColour(host)).toBe('255,255,255');
  sheet.close();
  host.remove();
});
