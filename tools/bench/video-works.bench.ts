import type { Bench } from './run.ts';

export default async function measure({ sources, openPage, print }: Bench): Promise<void> {
  const address = await sources();
  for (const count of [20, 2000]) {
    const { page, context } = await openPage(4);
    await page.goto(`${address}assets/app.webmanifest`);
    const found = await page.evaluate(
      async ([storePath, itemPath, works]) => {
        const [{ GalleryStore }, { newGalleryItem }] = await Promise.all([import(storePath), import(itemPath)]);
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

        /** The longest time for which the page could do nothing else. */
        async function longestStop(run: () => Promise<void>): Promise<number> {
          let longest = 0;
          let last = performance.now();
          const channel = new MessageChannel();
          channel.port1.onmessage = () => {
            const now = performance.now();
            longest = Math.max(longest, now - last);
            last = now;
            channel.port2.postMessage('');
          };
          channel.port2.postMessage('');
          await run();
          channel.port1.close();
          return longest;
        }
        const stops: number[] = [];
        for (let round = 0; round < 9; round++) {
          const id = ids[round] ?? '';
          const changed = new Map(gallery.items).set(id, { ...gallery.items.get(id), isRead: true });
          gallery.items = changed;
          stops.push(await longestStop(() => store.save(() => gallery)));
        }
        return { loaded, first: stops[0] ?? 0, usual: stops.slice(1).sort((a, b) => a - b)[4] ?? 0 };
      },
      ['/src/data/gallery-store.ts', '/src/data/gallery-item.ts', count] as const,
    );
    const ms = (time: number) => `${time.toFixed(1)} ms`;
    print(`${count} works, processor slowed 4 times: read from the disk`, ms(found.loaded));
    print('… one changed work is saved: the page stands still for', ms(found.usual));
    print('… the first time', ms(found.first));
    await context.close();
  }
}
