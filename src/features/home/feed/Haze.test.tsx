import { expect, test, vi } from 'vitest';
import { blurredPicture } from '../../../media/blurred-picture';
import { renderPage } from '../../../ui/test-page';
import { Haze } from './Haze';

vi.mock('../../../media/blurred-picture', () => ({
  blurredPicture: vi.fn(async () => createImageBitmap(new ImageData(4, 4))),
}));

test('a card is blurred once, when the list has come to rest, and stays so when it comes back', async () => {
  const card = { coverImageUrl: 'assets/images/ic_back.png', coverImageBlurHash: '' };
  const copy = () => document.querySelector('img');
  document.dispatchEvent(new Event('scroll'));
  const { unmount } = await renderPage(() => <Haze card={card} />);
  expect(blurredPicture).not.toHaveBeenCalled();
  await expect.poll(copy).not.toBeNull();
  await unmount();
  expect(copy()).toBeNull();
  await renderPage(() => <Haze card={card} />);
  expect(copy()).not.toBeNull();
  expect(blurredPicture).toHaveBeenCalledOnce();
});
