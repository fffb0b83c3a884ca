import type { Plugin, PreviewServer, ViteDevServer } from 'vite';
import { handle } from './handler.ts';
import { sendJson } from './http.ts';
import { removeLeftovers } from './storage.ts';

/** Below these lie files only. For every other unknown address the app's page is right, which finds its way by itself. */
const fileFolders = /^\/(app|assets|ffmpeg|ffmpeg-threads|models|wasm)\//;

function install({ middlewares }: ViteDevServer | PreviewServer): () => void {
  removeLeftovers().catch((error) => console.error('What was left unfinished stays:', error));
  middlewares.use((request, response, next) => {
    handle(request, response).then((handled) => handled || next(), next);
  });
  // Runs after everything that could have found the file, just before the app's page is sent.
  return () => {
    middlewares.use((request, response, next) => {
      if (fileFolders.test(request.originalUrl ?? '')) sendJson(response, 404, { message: 'There is no such file.' });
      else next();
    });
  };
}

/** The local backend answers on the app's own address: while developing, when started and in tests. */
export const backend: Plugin = { name: 'backend', configureServer: install, configurePreviewServer: install };
