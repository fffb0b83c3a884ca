import type { Page } from '@playwright/test';
import { startTemplate } from '../../tests/e2e/app.ts';
import { scriptShare } from './measures.ts';
import type { Bench } from './run.ts';

const ms = (time: number) => `${time.toFixed(time < 10 ? 1 : 0)} ms`;

export default async function measure(bench: Bench): Promise<void> {
  await measureStore(bench);
  await measureList(bench);
  await measureWayToClip(bench);
}

async function measureStore({ sources, openPage, print }: Bench): Promise<void> {
  const address = await sources();
  for (const count of [20, 2000]) {
    const { page, context } = await openPage(4);
    await page.goto(`${address}assets/app.webmanifest`);
    const found = await page.evaluate(
      async ([storePath, itemPath, inPage, works]) => {
        const [{ GalleryStore }, { newGalleryItem }, { longestStop }] = await Promise.all([
          import(storePath),
          import(itemPath),
          import(inPage),
        ]);
        const ids = Array.from({ length: works }, () => crypto.randomUUID());
        const prompt = 'A lighthouse in a storm, with waves as high as houses. '.repeat(3);
        const items = new Map(
          ids.map((id) => [id, newGalleryItem({ id, modelName: 'Text to video', extra: { positivePrompt: prompt } })]),
        );
        await new GalleryStore().save(() => ({ items, orders: [] }));

        const store = new GalleryStore();
        const begin = performance.now();
        const gallery = await store.load();
        const loaded = performance.now() - begin;

        const stops: number[] = [];
        for (let round = 0; round < 9; round++) {
          const id = ids[round] ?? '';
          const changed = new Map(gallery.items).set(id, { ...gallery.items.get(id), isRead: true });
          gallery.items = changed;
          stops.push(await longestStop(() => store.save(() => gallery)));
        }
        return { loaded, first: stops[0] ?? 0, usual: stops.slice(1).sort((a, b) => a - b)[4] ?? 0 };
      },
      ['/src/data/gallery-store.ts', '/src/data/gallery-item.ts', '/tools/bench/in-page.ts', count] as const,
    );
    print(`${count} works, processor slowed 4 times: read from the disk`, ms(found.loaded));
    print('… one changed work is saved: the page stands still for', ms(found.usual));
    print('… the first time', ms(found.first));
    await context.close();
  }
}

async function openHome(page: Page, address: string): Promise<void> {
  await page.goto(address);
  await page.getByRole('tab', { name: 'Asset' }).waitFor();
}

/** Where the app keeps the list of works. */
async function placeOfWorks({ sources, openPage }: Bench): Promise<string> {
  const { page, context } = await openPage();
  await page.goto(`${await sources()}assets/app.webmanifest`);
  const path = await page.evaluate(async (module) => {
    const { appStorage } = await import(module);
    return appStorage.path('GalleryData', { persistent: true });
  }, '/src/data/app-storage.ts');
  await context.close();
  return path;
}

interface StoredWorks {
  path: string;
  finished?: number;
  running?: number;
}

/** Writes works to the disk as an earlier run of the app would have left them. */
async function store(page: Page, address: string, { path, finished = 0, running = 0 }: StoredWorks): Promise<void> {
  // The way home is remembered first.
  await page.waitForTimeout(1000);
  await page.goto(`${address}/assets/app.webmanifest`);
  await page.evaluate(
    async ([path, finished, running]) => {
      async function write(to: string, data: Blob): Promise<void> {
        const steps = to.split('/').filter(Boolean);
        const name = steps.pop() ?? '';
        let folder = await navigator.storage.getDirectory();
        for (const step of steps) folder = await folder.getDirectoryHandle(step, { create: true });
        const file = await (await folder.getFileHandle(name, { create: true })).createWritable();
        await file.write(data);
        await file.close();
      }
      const cover = 'assets/images/img_t2v_cover.jpg';
      const work = { md: 'Text to Video', cp: cover, draw_type: 'text2-video', od: 4000, is_read: true };
      const clip = { tp: '/data/.gallery/clip.mp4', target_cp: cover, sc: 2 };
      const progress = (ps: number, status: string) => ({
        ps,
        il: 0,
        ts: 600,
        m_ts: -1,
        extra: { status, taskIndex: 0 },
      });
      const items = Array.from({ length: finished + running }, (_, index) =>
        index < running
          ? { ...work, id: `running-${index}`, sc: 1, ps: progress(0.4, 'RENDERING') }
          : { ...work, ...clip, id: `done-${index}`, ps: progress(1, 'SUCCEED') },
      );
      const gallery = { version: 1, items: Object.fromEntries(items.map((item) => [item.id, item])) };
      await write(path, new Blob([JSON.stringify(gallery)]));
      await write(clip.tp, await (await fetch('/media/samples/lighthouse.mp4')).blob());
    },
    [path, finished, running] as const,
  );
  await page.goto(address);
  await page.getByRole('tab', { name: 'Asset' }).waitFor({ timeout: 30_000 });
}

async function measureList(bench: Bench): Promise<void> {
  const { address, openPage, print } = bench;
  const path = await placeOfWorks(bench);
  for (const finished of [20, 2000]) {
    const slow = await openPage(4);
    await openHome(slow.page, address);
    await store(slow.page, address, { path, finished });
    await slow.page.waitForTimeout(3000);
    const opened = await slow.page.evaluate(async () => {
      const begin = performance.now();
      Array.from(document.querySelectorAll<HTMLElement>('[role="tab"]')).at(-1)?.click();
      while (!document.querySelector('article')) await new Promise(requestAnimationFrame);
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      return performance.now() - begin;
    });
    print(`${finished} works, processor slowed 4 times: the list opens (300 ms)`, ms(opened));
    await slow.context.close();
  }

  const { page, context } = await openPage();
  await page.request.post(`${address}/__control/answers`, {
    data: {
      path: '/render/process',
      times: 10_000,
      status: 200,
      body: {
        render_request_id: 'running',
        draw_status: 'RENDERING',
        progress: { process: 0.4, in_line: 0, time_left_in_seconds: 600 },
      },
    },
  });
  await openHome(page, address);
  await store(page, address, { path, finished: 180, running: 20 });
  await page.getByRole('tab', { name: 'Asset' }).click();
  await page.getByRole('progressbar').first().waitFor();
  print('200 works, 20 of them running: script while the list is in sight (5 %)', await scriptShare(page));
  await page.getByRole('tab', { name: 'Home' }).click();
  await startTemplate(page, 'Text to Video');
  print('… while another page covers it (1 %)', await scriptShare(page));
  await page.request.post(`${address}/__control/reset`);
  await context.close();
}

/** For somebody who wants to see a clip as soon as it is made. */
async function measureWayToClip({ address, openPage, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await openHome(page, address);
  const clip = `${address}/media/samples/lighthouse.mp4?result`;
  const steps = [
    { status: 'RENDERING', process: 0.5, time_left: 5, after: 5000 },
    { status: 'SUCCEED', generated_video_address: clip },
  ];
  await page.request.post(`${address}/__control/jobs`, { data: { kind: 'render', steps } });
  await startTemplate(page, 'Text to Video');
  await page.getByRole('textbox').fill('A lighthouse');
  await page.getByRole('button', { name: 'Generate' }).click();
  await page.getByRole('button', { name: 'Got it' }).click();
  const found = await page.evaluate(async (clip) => {
    const isPlaying = new Promise<number>((resolve) =>
      document.addEventListener(
        'playing',
        ({ target }) =>
          (target as Element).closest('main')?.querySelector('[type="range"]') && resolve(performance.now()),
        true,
      ),
    );
    const review = () =>
      Array.from(document.querySelectorAll('button')).find(({ textContent }) => textContent === 'Review');
    while (!review()) await new Promise(requestAnimationFrame);
    const told = performance.now();
    review()?.click();
    const playing = await isPlaying;
    const entries = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const download = entries.find(({ name }) => name === clip);
    const answer = entries.findLast(({ name }) => name.includes('/render/process'));
    if (!download || !answer) throw new Error('The requests are unknown.');
    return {
      told: told - answer.responseEnd,
      opened: playing - told,
      download: download.responseEnd - download.startTime,
    };
  }, clip);
  print('from SUCCEED until the user is told', ms(found.told));
  print('… from the tap on that until the clip plays on its page (500 ms)', ms(found.opened));
  print('… its download, meanwhile', ms(found.download));
  await context.close();
}
