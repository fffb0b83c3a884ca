import { join } from 'node:path';
import { record, required, text } from '../../src/common/record.ts';
import { type Call, type Endpoint, handled } from '../call.ts';
import { ApiFailure } from '../http.ts';
import { keepRecord, readRecord } from '../records.ts';
import { sharedFolder } from '../storage.ts';

/** Both below "/media/". */
const pair = record({ photo: required('photo', text), picture: required('picture', text) });

/** Makes a page that shows a picture beside the photo it was made from. Gives its path. */
export async function sharePage(name: string, photo: string, picture: string): Promise<string> {
  await keepRecord(join(await sharedFolder(), `${name}.json`), { photo, picture });
  return `/shared/${name}`;
}

async function showPage({ params: [name = ''], origin, response }: Call) {
  const file = join(await sharedFolder(), `${name}.json`);
  const stored = /^[\w-]+$/.test(name) ? await readRecord(file) : undefined;
  if (stored === undefined) throw new ApiFailure(404, 'There is no such page.');
  const { photo, picture } = pair.read(stored);
  const page = pageOf(addressOf(origin, photo), addressOf(origin, picture));
  response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(page);
  return handled;
}

const addressOf = (origin: string, path: string) =>
  `${origin}/media/${encodeURI(path)}`.replaceAll(/["'<>&]/g, encodeURIComponent);

/** The picture is wiped over the photo and back. */
const pageOf = (photo: string, picture: string) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<meta name="theme-color" content="#000000">
<meta property="og:title" content="Vexa AI">
<meta property="og:image" content="${picture}">
<title>Vexa AI</title>
<style>
  body { display: grid; min-height: 100svh; margin: 0; color: #fff; background: #000; font: 700 18px system-ui, sans-serif; align-content: center; justify-items: center; gap: 28px; }
  main { display: grid; overflow: clip; border-radius: 16px; }
  img { grid-area: 1 / 1; display: block; width: 100%; height: 100%; max-width: calc(100vw - 32px); max-height: calc(100svh - 130px); object-fit: cover; }
  img + img { clip-path: inset(0 50% 0 0); }
  a { padding: 14px 36px; border-radius: 28px; color: inherit; background: linear-gradient(140deg, #dd40ff 10%, #4800ff 70%); text-decoration: none; }
  @media (prefers-reduced-motion: no-preference) {
    img + img { animation: wipe 4s ease-in-out infinite alternate; }
  }
  @keyframes wipe {
    0%, 12% { clip-path: inset(0 100% 0 0); }
    70%, 100% { clip-path: inset(0); }
  }
</style>
<main><img src="${photo}" alt="Before"><img src="${picture}" alt="After"></main>
<a href="/">Vexa AI</a>
</html>
`;

export const sharedPages: Record<string, Endpoint> = { 'GET /shared/*': showPage };
