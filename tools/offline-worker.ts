import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import type { Plugin, ResolvedConfig } from 'vite';

/** Larger files of the app are photos; a device keeps those that were seen. */
const largestAsset = 32 * 1024;

let config: ResolvedConfig;

const digest = (content: Buffer | string) => createHash('sha256').update(content).digest('base64');

async function filesToKeep(folder: string): Promise<Record<string, string>> {
  const kept: Record<string, string> = { '/': `sha256-${digest(await readFile(join(folder, 'index.html')))}` };
  for (const part of ['app', 'assets']) {
    const entries = await readdir(join(folder, part), { recursive: true, withFileTypes: true });
    for (const entry of entries.filter((found) => found.isFile())) {
      const path = join(entry.parentPath, entry.name);
      const content = await readFile(path);
      if (part === 'assets' && content.length > largestAsset) continue;
      kept[path.slice(folder.length).replaceAll('\\', '/')] = `sha256-${digest(content)}`;
    }
  }
  return kept;
}

/** Writes the worker that opens the app without a network, with the list of this build's files. */
export const offlineWorker: Plugin = {
  name: 'offline-worker',
  apply: 'build',
  configResolved(resolved) {
    config = resolved;
  },
  async closeBundle() {
    const folder = resolve(config.root, config.build.outDir);
    // Benches build trial pages without the app.
    if (!existsSync(join(folder, 'index.html'))) return;
    const files = JSON.stringify(await filesToKeep(folder));
    const worker = await readFile(join(config.root, 'src/platform/offline.worker.js'), 'utf8');
    const lines = [`const build = ${JSON.stringify(digest(files))};`, `const files = ${files};`, worker];
    await writeFile(join(folder, 'offline.js'), lines.join('\n'));
  },
};
