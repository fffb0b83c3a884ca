/*
 * Serves a page of picture buttons in the language that the address names. `showActivity` picks
 * the texts, turns each picture into a data address and fills `pageOf` with them. It writes the
 * response itself and so returns `handled` in place of a document. In the browser, a tap on a
 * button sends its value to the page around it.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type Call, type Endpoint, handled } from '../call.ts';
import { activity } from '../content/activity.ts';
import { inLanguage } from '../content/language.ts';
import { mediaFolder } from '../storage.ts';

/** The page fetches nothing: it runs without an origin, and this server refuses those. */
const pictureOf = async (name: string) =>
  `data:image/webp;base64,${await readFile(join(mediaFolder, 'covers', `${name}.webp`), 'base64')}`;

async function showActivity({ params: [language = ''], response }: Call) {
  const { title, sub_title, skies } = inLanguage(activity, language);
  // These are promises: the files are read side by side, and `Promise.all` below keeps the order
  // of `skies`, whichever is read first. One file that can't be read fails the whole page, before
  // any of the response is written.
  const cards = skies.map(
    async ({ id, name, picture }) =>
      `<button value="${id}"><img src="${await pictureOf(picture)}" alt="">${name}</button>`,
  );
  const page = pageOf(title, sub_title, (await Promise.all(cards)).join('\n'));
  response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(page);
  return handled;
}

/**
 * A button with the value 7 posts `message: '7'`, as text, beside the name of the channel. The
 * z-index of -1 puts the picture behind the words of its button.
 */
const pageOf = (title: string, subTitle: string, cards: string) => `<!doctype html>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>
  body { display: grid; gap: 14px; max-width: 560px; margin: auto; padding: 60px 16px 24px; color: #fff; background: #000; font: 15px system-ui, sans-serif; }
  h1 { margin: 0; font-size: 28px; }
  p { margin: -8px 0 6px; color: #a7a7ac; }
  button { position: relative; display: grid; overflow: clip; aspect-ratio: 2; padding: 14px 16px; border: 0; border-radius: 16px; color: inherit; background: none; font: 700 18px system-ui, sans-serif; text-shadow: 0 1px 8px #000; align-items: end; justify-items: start; }
  img { position: absolute; z-index: -1; width: 100%; height: 100%; object-fit: cover; }
  button:active { opacity: 0.7; }
</style>
<h1>${title}</h1>
<p>${subTitle}</p>
${cards}
<script>
  // What the app offers to the pages that it opens.
  const VexaAI_OnStartDraw = { postMessage: (message) => parent.postMessage({ channel: 'VexaAI_OnStartDraw', message }, '*') };
  for (const button of document.querySelectorAll('button')) {
    button.onclick = () => VexaAI_OnStartDraw.postMessage(button.value);
  }
</script>
`;

export const activities: Record<string, Endpoint> = { 'GET /activity/*': showActivity };
