import type { BrowserContext, CDPSession } from '@playwright/test';
import { flick, noteBareFrames, noteFrames, pageMemory, shareInTime } from './measures.ts';
import type { Bench } from './run.ts';

const sectionCount = 60;
const templateCount = 2000;

/** The home page with a very long feed, the processor slowed 4 times: stills only, then with clips in every third section. */
export default async function measure(bench: Bench): Promise<void> {
  await measureFeed(bench, { hasClips: false, limit: 25 });
  await measureFeed(bench, { hasClips: true, limit: 50 });
}

async function measureFeed(
  { openPage, address, print }: Bench,
  { hasClips, limit }: { hasClips: boolean; limit: number },
) {
  const { page, context } = await openPage(4);
  await page.goto(address);
  await offerLongFeed(context, address, hasClips);
  await page.reload();
  await page.getByRole('button', { name: 'Section 1', exact: true }).waitFor();
  await page.waitForTimeout(3000);
  const what = hasClips ? 'with clips' : 'with stills';

  const asked = await page.evaluate(
    () => performance.getEntriesByType('resource').filter(({ name }) => /media/.test(name)).length,
  );
  print(`${what}: pictures and clips asked for before anybody scrolls`, asked);
  const session = await context.newCDPSession(page);
  const used: string[] = [];
  const framesSince = await noteFrames(page, true);
  let first: number[] = [];
  for (let round = 1; round <= 3; round++) {
    await scroll(session, 'down');
    if (round === 1) first = await framesSince();
    await scroll(session, 'up');
    used.push(await pageMemory(session));
  }
  const later = await framesSince();
  print(`${what}: memory after the first and the third time up and down`, `${used[0]}; ${used.at(-1)}`);

  const bareFramesSince = await noteBareFrames(page, 'column', true);
  await scroll(session, 'down');
  const bare = await bareFramesSince();
  print(`${what}: frames within ${limit} ms the first way down (95 %)`, shareInTime(first, bare, limit));
  print(`${what}: frames within ${limit} ms on the ways after it (95 %)`, shareInTime(later, bare, limit));
  await context.close();
}

/** Lets the backend answer with a configuration of the right size, made from the templates that it has. */
export async function offerLongFeed(context: BrowserContext, address: string, hasClips: boolean): Promise<void> {
  const read = async (url: string) => (await context.request.get(url)).json();
  const config = await read(`${address}/config/v4`);
  const known = (await read(config.model_url)) as { model_id: number; content_type?: number }[];
  const ofKind = (type: number) => known.filter(({ content_type = 0 }) => content_type === type);
  const [stills, clips] = [ofKind(0), ofKind(2)];
  const perSection = Math.ceil(templateCount / sectionCount);
  const templates = Array.from({ length: templateCount }, (_, index) => {
    const isClip = hasClips && Math.floor(index / perSection) % 3 === 0;
    const source = isClip ? clips : stills;
    return { ...source[index % source.length], model_id: 100_000 + index };
  });
  const tabs = Array.from({ length: sectionCount }, (_, index) => ({
    tab_name: `Section ${index + 1}`,
    tab_id: `section-${index}`,
    layout: index % 10,
    model_id_list: templates
      .slice(index * perSection, (index + 1) * perSection)
      .map(({ model_id }) => String(model_id)),
  }));
  const model_url = `${address}/config/models/${hasClips ? 'clips' : 'stills'}`;
  const answers = [
    { path: '/config/v4', times: 9, status: 200, body: { ...config, tabs, model_url } },
    { path: new URL(model_url).pathname, times: 9, status: 200, body: templates },
  ];
  await context.request.post(`${address}/__control/answers`, { data: answers });
}

/** From one end of the feed to the other. */
async function scroll(session: CDPSession, way: 'up' | 'down'): Promise<void> {
  for (let time = 0; time < 12; time++) await flick(session, way === 'down' ? -500 : 500, { time: 200, rest: 900 });
}
