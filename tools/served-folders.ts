import { cp, readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { extname, join, resolve } from 'node:path';
import type { Plugin, ResolvedConfig } from 'vite';

interface Served {
  from: string;
  /** Without a list, all of them. */
  files?: string[];
}

const detectors = ['blazeface', 'facemesh', 'iris', 'centernet'];

/** Files that are served unchanged, by the address of their folder. */
const folders: Record<string, Served> = {
  assets: { from: 'assets' },
  models: {
    from: 'node_modules/@vladmandic/human/models',
    files: detectors.flatMap((name) => [`${name}.json`, `${name}.bin`]),
  },
  wasm: {
    from: 'node_modules/@tensorflow/tfjs-backend-wasm/dist',
    files: ['tfjs-backend-wasm.wasm', 'tfjs-backend-wasm-simd.wasm'],
  },
  ffmpeg: { from: 'node_modules/@ffmpeg/core/dist/esm' },
  'ffmpeg-threads': { from: 'node_modules/@ffmpeg/core-mt/dist/esm' },
};

let config: ResolvedConfig;

/** Files that Vite would change, by their ending: FFmpeg's threads fail to load their scripts then. */
const types: Record<string, string> = { '.js': 'text/javascript', '.html': 'text/html' };

function giveFile(path: string, type: string, response: ServerResponse): void {
  const headers = { ...config.server.headers, 'Content-Type': type };
  readFile(path).then(
    (content) => response.writeHead(200, headers).end(content),
    () => response.writeHead(404).end(),
  );
}

/** Copies the served folders into the build; the development server gives them out from where they lie. */
export const servedFolders: Plugin = {
  name: 'served-folders',
  configResolved(resolved) {
    config = resolved;
  },
  configureServer({ middlewares }) {
    middlewares.use((request, response, next) => {
      const { url = '' } = request;
      const [address, served] = Object.entries(folders).find(([name]) => url.startsWith(`/${name}/`)) ?? [];
      // What leads out of its folder is Vite's to refuse.
      if (!address || !served || url.includes('..')) return next();
      request.url = `/${served.from}${url.slice(address.length + 1)}`;
      const path = request.url.replace(/\?.*/, '');
      const type = types[extname(path)];
      if (type) giveFile(join(config.root, path), type, response);
      else next();
    });
  },
  async writeBundle() {
    for (const [address, { from, files = [''] }] of Object.entries(folders)) {
      for (const file of files) {
        const target = resolve(config.root, config.build.outDir, address, file);
        await cp(join(config.root, from, file), target, { recursive: true });
      }
    }
  },
};
