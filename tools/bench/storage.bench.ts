import type { Bench } from './run.ts';

export default async function measure({ address, sources, openPage, print }: Bench): Promise<void> {
  await measureSettings(await sources(), openPage, print);
  await measureDatabase(address, openPage, print);
}

async function measureSettings(address: string, openPage: Bench['openPage'], print: Bench['print']): Promise<void> {
  const { page, context } = await openPage();
  await page.goto(`${address}assets/app.webmanifest`);
  const { flushes, time } = await page.evaluate(async (path) => {
    const { preferences } = await import(path);
    await preferences.load();
    let count = 0;
    const { createWritable } = FileSystemFileHandle.prototype;
    FileSystemFileHandle.prototype.createWritable = function (...args) {
      count++;
      return createWritable.apply(this, args);
    };
    const begin = performance.now();
    await Promise.all(Array.from({ length: 1000 }, (_, index) => preferences.set(`key_${index}`, index)));
    return { flushes: count, time: performance.now() - begin };
  }, '/src/platform/preferences.ts');
  print('1,000 settings writes in a row: flushes (1)', flushes);
  print('… until all are stored', `${time.toFixed(0)} ms`);
  await context.close();
}

async function measureDatabase(address: string, openPage: Bench['openPage'], print: Bench['print']): Promise<void> {
  const { page, context } = await openPage();
  await page.addInitScript(() => {
    const Plain = Worker;
    window.Worker = class extends Plain {
      constructor(url: string | URL, options?: WorkerOptions) {
        super(url, options);
        if (!String(url).includes('database')) return;
        const begin = performance.now();
        // The first answer says that the file is open; after a reload it needs no upgrade.
        const ready = () =>
          Object.assign(window, { database: { took: performance.now() - begin, at: performance.now() } });
        this.addEventListener('message', ready, { once: true });
      }
    };
  });
  const times: { took: number; at: number }[] = [];
  await page.goto(address);
  for (let load = 0; load <= 10; load++) {
    const found = await page.waitForFunction(() => (window as unknown as { database?: object }).database);
    if (load) times.push((await found.jsonValue()) as (typeof times)[number]);
    await page.reload();
  }
  const middle = (values: number[]) => `${values.sort((a, b) => a - b)[values.length >> 1]?.toFixed(0)} ms`;
  print(
    'database: from asking for it to the first answer, after a reload (300 ms)',
    middle(times.map(({ took }) => took)),
  );
  print('… from the beginning of the reload', middle(times.map(({ at }) => at)));
  await context.close();
}
