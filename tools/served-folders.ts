import { cp } from 'node:fs/promises';
import { join } from 'node:path';
import type { Plugin, ResolvedConfig } from 'vite';

/** Folders whose files are served unchanged: address below the root, and where they lie. */
const folders: Record<string, string> = {
  assets: 'assets',
};

let config: ResolvedConfig;

/** Copies the served folders into the build; the development server gives them out from where they lie. */
export const servedFolders: Plugin = {
  name: 'served-folders',
  configResolved(resolved) {
    config = resolved;
  },
  configureServer({ middlewares }) {
    middlewares.use((request, _response, next) => {
      for (const [address, folder] of Object.entries(folders)) {
        if (address !== folder && request.url?.startsWith(`/${address}/`)) {
          request.url = `/${folder}${request.url.slice(address.length + 1)}`;
        }
      }
      next();
    });
  },
  async writeBundle() {
    for (const [address, folder] of Object.entries(folders)) {
      await cp(join(config.root, folder), join(config.root, config.build.outDir, address), { recursive: true });
    }
  },
};
