import { mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';

/** Here lie the pages and what they show. The development server has them at /.data/sheets/index.html. */
export const sheets = resolve('.data/sheets');
mkdirSync(sheets, { recursive: true });

/** Everything is as large as on a phone: makeup on a stamp is nothing. */
const style = 'td { max-width: 412px; vertical-align: top } td > * { max-width: 412px; max-height: 640px }';
const head = `<!doctype html><meta charset="utf-8"><title>Sheets</title><style>${style}</style>`;

/** Writes a page, and one that links to it and all others. */
export function writePage(name: string, body: string): void {
  writeFileSync(join(sheets, `${name}.html`), `${head}<h1>${name}</h1>${body}`);
  const made = readdirSync(sheets).filter((file) => file.endsWith('.html') && file !== 'index.html');
  const links = made.map((file) => `<li><a href="${file}">${basename(file, '.html')}</a>`);
  writeFileSync(join(sheets, 'index.html'), `${head}<ul>${links.join('')}</ul>`);
}
