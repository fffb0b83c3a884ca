import type { Plugin, PreviewServer, ViteDevServer } from 'vite';
import { handle } from './handler.ts';

function install({ middlewares }: ViteDevServer | PreviewServer): void {
  middlewares.use((request, response, next) => {
    handle(request, response).then((handled) => handled || next(), next);
  });
}

/** The local backend answers on the app's own address: while developing, when started and in tests. */
export const backend: Plugin = { name: 'backend', configureServer: install, configurePreviewServer: install };
