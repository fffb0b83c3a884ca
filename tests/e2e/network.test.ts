import { enterApp, expect, test } from './app.ts';

const stream = '/config/Harvolk/sse';
const config = (time: number) => ({ get_time: time, config_code: 'trial', config_object: { init_model_id: '-1' } });

test('starts without a network and takes the configuration when there is one', async ({ page, control }) => {
  const isBackend = (url: URL) => /^\/(config|nsfw_words|filter_search|media|report_info|users)\b/.test(url.pathname);
  await page.route(isBackend, (route) => route.abort('internetdisconnected'));
  await enterApp(page);
  expect(await control.requests()).toEqual([]);

  await page.unroute(isBackend);
  await expect.poll(async () => (await control.requests()).map(({ path }) => path)).toContain(stream);
  await control.stream({ type: 'config', data: config(Number.MAX_SAFE_INTEGER) });
  const setups = async () => (await control.journal()).filter(({ args }) => args[0] === 'apply_setup');
  await expect
    .poll(async () => (await setups()).map(({ args }) => (args[1] as { config_code?: string }).config_code))
    .toContain('trial');
});
