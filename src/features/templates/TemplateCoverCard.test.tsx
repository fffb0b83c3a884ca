import { expect, test, vi } from 'vitest';
import { makeDrawModel } from '../../data/draw-model';
import { track } from '../../tracking/events';
import { renderPage } from '../../ui/test-page';
import { TemplateCoverCard } from './TemplateCoverCard';

vi.mock('../../tracking/events', () => ({ track: vi.fn() }));

test('the first template that a new user is offered is reported when its picture has come, not when that fails', async () => {
  const show = (name: string) =>
    renderPage(() => (
      <div style={{ height: 200 }}>
        <TemplateCoverCard template={makeDrawModel({ compositeUrl: `assets/images/${name}.png` })} isFirstOffer />
      </div>
    ));
  await show('absent');
  await expect.poll(() => document.querySelector('[data-state="failed"]')).not.toBeNull();
  expect(track).not.toHaveBeenCalled();
  await show('ic_back');
  await expect.poll(() => vi.mocked(track).mock.calls).toEqual([['AInewuser_bottompopup_loadpic']]);
});
