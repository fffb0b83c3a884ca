// Films somebody who opens the app for the first time, and makes, saves and shares a picture of themselves:
//   npx tsx tools/sheets/newcomer.ts <their photo>
import { mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import process from 'node:process';
import { chromium, type Page } from '@playwright/test';
import { build, preview } from 'vite';
import { runFfmpeg } from '../../server/clips/ffmpeg.ts';
import { chromium as executable } from '../../tests/chromium.ts';
import { sheets, writePage } from './pages.ts';

/**
 * Without an argument, `photo` is empty, which shows only when it is handed to the file chooser.
 */
const [photo = ''] = process.argv.slice(2);
const folder = mkdtempSync(join(tmpdir(), 'newcomer-'));
// Set before `startApp` runs, as the app is built and served within this same process. The folder
// is deleted at the end.
process.env.BACKEND_DATA = join(folder, 'data');

async function startApp(): Promise<string> {
  const app = { outDir: join(folder, 'app'), emptyOutDir: true };
  await build({ build: app, logLevel: 'warn' });
  // Port 0 lets the system choose a free one, so the address has to be read from the running
  // server.
  const server = await preview({ build: app, preview: { port: 0 } });
  return server.resolvedUrls?.local[0] ?? '';
}

/** Rings where a finger comes down. */
function showTouches(): void {
  // Playwright sends this function to the page as text, so it can't use anything from this module.
  // The offset of 26 is half the ring's 52 pixels, which centres it on the touch.
  const show = ({ clientX, clientY }: PointerEvent) => {
    const ring = document.createElement('i');
    ring.style.cssText = `position: fixed; left: ${clientX - 26}px; top: ${clientY - 26}px; width: 52px; height: 52px;
      border: 3px solid #fff; border-radius: 50%; background: #fff6; box-shadow: 0 0 6px #000a; pointer-events: none;
      z-index: 9999`;
    document.documentElement.append(ring);
    const fading = ring.animate([{ scale: 0.6 }, { scale: 0.8, offset: 0.5 }, { scale: 1.2, opacity: 0 }], 700);
    fading.onfinish = () => ring.remove();
  };
  // Listening in the capture phase shows the ring even if the app stops the event further down.
  addEventListener('pointerdown', show, true);
}

/** Chromium has no sheet here in which one shares, as phones do. This one says that it is played. */
function playShareSheet(): void {
  // The promise stays open until the sheet is gone, so the app waits as it would for a real one.
  // This function, too, runs in the page and must stand on its own.
  const share = ({ files: [file] = [] }: ShareData) =>
    new Promise<void>((resolve) => {
      const sheet = document.createElement('dialog');
      // The whole string opens the tag, attributes included; the closing tag takes just its first
      // word.
      const picture = file?.type.startsWith('video') ? 'video autoplay muted loop' : 'img';
      sheet.style.cssText = `inset: auto 0 0; width: 100%; max-width: none; margin: 0; padding: 20px 24px 32px; border: 0;
        border-radius: 28px 28px 0 0; background: #f3f1f7; color: #1c1a22; font: 500 15px Figtree, sans-serif`;
      sheet.innerHTML = `<small style="color: #777">The phone's own sheet, played for this film</small>
        <div style="display: flex; align-items: center; gap: 20px; margin-top: 16px">
          <${picture} src="${file && URL.createObjectURL(file)}" style="height: 150px; border-radius: 12px"></${picture.split(' ')[0]}>
          <button style="padding: 16px 26px; border-radius: 28px; background: #6b4eff; color: #fff; font-weight: 700">
            Send to Mum</button></div>`;
      document.documentElement.append(sheet);
      sheet.showModal();
      sheet.animate([{ translate: '0 100%' }, { translate: '0 0' }], { duration: 300, easing: 'ease-out' });
      sheet.querySelector('button')?.addEventListener('click', ({ target }) => {
        (target as Element).textContent = 'Sent ✓';
        setTimeout(() => {
          sheet.remove();
          resolve();
        }, 1200);
      });
    });
  // Own properties of `navigator` hide the built-in methods of the same names.
  Object.assign(navigator, { canShare: () => true, share });
}

/** Keeps every picture that the screen shows, until the film is cut from them. */
async function film(page: Page): Promise<() => Promise<void>> {
  const times: number[] = [];
  await page.screencast.start({
    size: { width: 824, height: 1830 },
    quality: 88,
    fps: 25,
    onFrame({ data, timestamp }) {
      // The number of times kept so far names the file, so this must come before the `push`: the
      // first frame is `0.jpg`, and `times[0]` belongs to it.
      writeFileSync(join(folder, `${times.length}.jpg`), data);
      times.push(timestamp);
    },
  });
  return async () => {
    await page.screencast.stop();
    const end = Date.now();
    // A frame lasts until the next one came: times of 1000 and 1040 give 0.04 seconds. The last
    // frame lasts until the recording ended.
    const list = times.map((time, at) => `file ${at}.jpg\nduration ${((times[at + 1] ?? end) - time) / 1000}\n`);
    writeFileSync(join(folder, 'list.txt'), list.join(''));
    // The frames last unequally long, and `-r 25` makes an even rate of them. `yuv420p` is what
    // most players can show, and `+faststart` lets a browser begin before it has the whole file.
    const look = ['-r', '25', '-c:v', 'libx264', '-crf', '20', '-pix_fmt', 'yuv420p', '-movflags', '+faststart'];
    await runFfmpeg(folder, ['-f', 'concat', '-i', 'list.txt', ...look, 'newcomer.mp4']);
  };
}

const browser = await chromium.launch({
  ...(executable() && { executablePath: executable() }),
  // Without it, a film has no more pixels than the page.
  args: ['--force-device-scale-factor=2'],
});
/**
 * 412 by 915 at a scale of 2 gives 824 by 1830, the size that `film` records.
 */
const context = await browser.newContext({
  baseURL: await startApp(),
  viewport: { width: 412, height: 915 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
});
// tsx names functions with a helper that the page doesn't have.
await context.addInitScript('globalThis.__name = (value) => value;');
// Init scripts run before the page's own, so the app finds the replaced `share` from its start.
await context.addInitScript(showTouches);
await context.addInitScript(playShareSheet);
const page = await context.newPage();

/** Waits for a button, looks at what else is there for so many milliseconds, and taps. */
async function tap(name: string, look = 1200): Promise<void> {
  // Leaves out buttons that are disabled or lie within something inert, such as what is behind an
  // open dialog. `first` settles it if several still match.
  const button = page.getByRole('button', { name }).and(page.locator(':enabled:not([inert] *)')).first();
  await button.waitFor({ timeout: 120_000 });
  await page.waitForTimeout(look);
  await button.tap();
}

await page.goto('/');
// The logo stays longer than a film needs it.
await page.waitForTimeout(2000);
/**
 * From here on frames are kept, so the start of the app isn't in the film.
 */
const cut = await film(page);
await tap('Refuse all', 2500);
await tap('Continue', 3000);
await tap('Continue', 2000);
await tap('Walk through neon rain', 1800);
await tap('Try it now', 1800);
/**
 * The wait begins before the tap and is awaited after it; otherwise the event could pass unheard.
 */
const chooser = page.waitForEvent('filechooser');
await tap('Add Your Photos');
await (await chooser).setFiles(photo);
await tap('Generate', 1800);
await tap('Got it', 1800);
// Making the pictures takes its time, so this waits up to two minutes for `Save` to be enabled.
await page.locator('button:enabled', { hasText: 'Save' }).waitFor({ timeout: 120_000 });
await tap('Neon Rain 2', 3000);
await tap('Neon Rain 1', 1800);
await tap('Save', 1800);
await tap('Got it', 1500);
await tap('Share');
await tap('Compare', 1500);
await tap('WhatsApp', 4000);
// This button is in the sheet that `playShareSheet` draws.
await tap('Send to Mum', 1800);
// Long enough for the 1.2 seconds of `Sent ✓` and a look at what comes after.
await page.waitForTimeout(3500);
// Stops the recording and writes the film, which the next line moves. It has to come before the
// browser is closed.
await cut();
renameSync(join(folder, 'newcomer.mp4'), join(sheets, 'newcomer.mp4'));
writePage('newcomer', '<video src="newcomer.mp4" controls autoplay muted style="height: 88vh"></video>');
await browser.close();
// The film has been moved out by now; the frames, the built app and the data go.
rmSync(folder, { recursive: true });
// The preview server is still listening and would keep the process alive.
process.exit();
