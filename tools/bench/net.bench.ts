import { randomBytes } from 'node:crypto';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type * as WordTrieModule from '../../src/common/word-trie.ts';
import type * as SettingsModule from '../../src/data/settings.ts';
import type * as BlockedWordsModule from '../../src/net/blocked-words.ts';
import type * as UploaderModule from '../../src/net/uploader.ts';
import type * as DigestsModule from '../../src/platform/digests.ts';
import type * as PreferencesModule from '../../src/platform/preferences.ts';
import type { Bench } from './run.ts';

/** Uploads and blocked words, with the app's own modules as the development server gives them out. */
export default async function measure(bench: Bench): Promise<void> {
  const address = await bench.sources();
  await measureWords(bench, address);
  await measureUploads(bench, address);
}

async function measureWords({ openPage, print }: Bench, address: string): Promise<void> {
  const { page, context } = await openPage();
  await page.goto(`${address}assets/app.webmanifest`);
  const { building, first, later } = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { WordTrie } = await load<typeof WordTrieModule>('/src/common/word-trie.ts');
    const { findBlockedWords } = await load<typeof BlockedWordsModule>('/src/net/blocked-words.ts');
    const word = () =>
      Math.random()
        .toString(36)
        .slice(2, 4 + Math.random() * 8);
    const words = Array.from({ length: 10_000 }, word);
    const prompt = Array.from({ length: 300 }, word).join(' ').slice(0, 1000);
    const time = (run: () => unknown) => {
      const start = performance.now();
      run();
      return performance.now() - start;
    };
    let trie = new WordTrie([]);
    const building = time(() => {
      trie = new WordTrie(words);
    });
    const checks = Array.from({ length: 9 }, () => time(() => findBlockedWords(trie, prompt)));
    return { building, first: checks[0] ?? 0, later: checks.sort((a, b) => a - b)[4] ?? 0 };
  });
  print('building the filter of 10,000 blocked words, once (ms)', building.toFixed(0));
  print('checking 1,000 characters against them, first and later (ms)', `${first.toFixed(1)}, ${later.toFixed(2)}`);
  await context.close();
}

const megabyte = 2 ** 20;

async function measureUploads({ browser, openPage, print }: Bench, address: string): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  const { page, context } = await openPage();
  const before = new Set(await renderers());
  await page.goto(`${address}assets/app.webmanifest`);
  await page.setContent('<input type="file" multiple>');

  async function renderers(): Promise<number[]> {
    const session = await browser.newBrowserCDPSession();
    const { processInfo } = await session.send('SystemInfo.getProcessInfo');
    return processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => id);
  }
  /** The most memory that the page's process ever held. */
  async function peak(): Promise<number> {
    const own = (await renderers()).filter((id) => !before.has(id));
    const peaks = own.map((id) => /VmHWM:\s+(\d+)/.exec(readFileSync(`/proc/${id}/status`, 'utf8'))?.[1]);
    return Math.round(Math.max(...peaks.map(Number)) / 1024);
  }
  async function pick(size: number): Promise<void> {
    const files = [1, 2, 3].map((number) => join(folder, `${number}.mp4`));
    for (const file of files) writeFileSync(file, randomBytes(size * megabyte));
    await page.setInputFiles('input', files);
  }
  const upload = () =>
    page.evaluate(async () => {
      const load = <T>(path: string) => import(path) as Promise<T>;
      await load('/@vite/env');
      const { preferences } = await load<typeof PreferencesModule>('/src/platform/preferences.ts');
      const { appPrefs } = await load<typeof SettingsModule>('/src/data/settings.ts');
      const { digests } = await load<typeof DigestsModule>('/src/platform/digests.ts');
      const { uploadFile } = await load<typeof UploaderModule>('/src/net/uploader.ts');
      await preferences.load();
      void appPrefs.deviceId.set('vexa-bench');
      const time = async (run: () => Promise<unknown>) => {
        const start = performance.now();
        await run();
        return performance.now() - start;
      };
      const bare = (file: File) =>
        new Promise((resolve) => {
          const form = new FormData();
          form.append('file', file);
          const request = new XMLHttpRequest();
          request.open('POST', '/upload');
          request.onloadend = resolve;
          request.send(form);
        });
      const rounds: { parts: number; whole: number }[] = [];
      for (const file of document.querySelector('input')?.files ?? []) {
        const parts = (await time(() => digests.digest('sha1', file))) + (await time(() => bare(file)));
        rounds.push({ parts, whole: await time(() => uploadFile(file)) });
      }
      const best = (of: 'parts' | 'whole') => Math.min(...rounds.map((round) => round[of]));
      return { parts: best('parts'), whole: best('whole') };
    });

  try {
    await pick(5);
    await upload();
    const small = await peak();
    await pick(100);
    const { parts, whole } = await upload();
    print('hash and upload of 100 MB, times its hashing and a bare upload (at most 1.3)', (whole / parts).toFixed(2));
    print('the same in seconds', (whole / 1000).toFixed(1));
    print('peak memory of the page after uploads of 5 MB and 100 MB (MB)', `${small}, ${await peak()}`);
  } finally {
    rmSync(folder, { recursive: true });
    await context.close();
  }
}
