import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import packageInfo from './package.json' with { type: 'json' };
import { backend } from './server/backend-plugin.ts';
import { offlineWorker } from './tools/offline-worker.ts';
import { screenUnits } from './tools/screen-units.ts';
import { servedFolders } from './tools/served-folders.ts';

/** An isolated page may use threads, which the video tools need. */
const headers = {
  'Cross-Origin-Opener-Policy': 'same-origin',
  'Cross-Origin-Embedder-Policy': 'credentialless',
};

/** Whoever starts the app has no use for a build's timings. */
const rolldownOptions = { checks: { pluginTimings: false } };

export default defineConfig({
  plugins: [react(), screenUnits, servedFolders, offlineWorker, backend],
  publicDir: false,
  define: { __APP_VERSION__: JSON.stringify(packageInfo.version) },
  server: { headers, watch: { ignored: ['**/.data/**'] } },
  preview: { headers },
  build: {
    target: 'chrome120',
    assetsDir: 'app',
    chunkSizeWarningLimit: 2000,
    rolldownOptions,
  },
  worker: { format: 'es', rolldownOptions },
  optimizeDeps: {
    // Found late, these would reload the page in the middle of a test.
    include: [
      'react-dom/client',
      'lottie-web/build/player/lottie_light',
      'eventsource-parser/stream',
      'blurhash',
      'fuzzball',
      '@tensorflow/tfjs-core',
      '@tensorflow/tfjs-converter',
      '@tensorflow/tfjs-backend-wasm',
    ],
    exclude: ['@ffmpeg/ffmpeg', '@sqlite.org/sqlite-wasm'],
  },
});
