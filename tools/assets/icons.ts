import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type Icon, icons, stickerIcons } from './icon-table.ts';
import { type AssetFile, picture } from './picture.ts';

const folder = join(import.meta.dirname, 'icons');
const drawingSource = (drawing: string) => readFile(join(folder, `${drawing}.svg`), 'utf8');

const shadow = `<filter id="shadow" x="-30%" y="-30%" width="160%" height="160%">
  <feDropShadow dx="0" dy=".5" stdDeviation="1" flood-opacity=".5"/></filter>`;

async function iconFile([file, drawing, size, look = {}]: Icon, place = 'images/'): Promise<AssetFile> {
  const { colour = '#ffffff', room = 0, disc, margin = 0, hasShadow, weight, turn } = look;
  const source = await drawingSource(drawing);
  const [, width = 24, height = 24] = (/viewBox="0 0 (\d+) (\d+)"/.exec(source) ?? []).map(Number);
  const upright = source
    .replace('<svg', `<svg width="${width}" height="${height}"`)
    .replace(/(?<=stroke-width=")[^"]+/, (own) => String(weight ?? own))
    .replaceAll('currentColor', colour);
  const drawn = turn ? `<g transform="rotate(${turn} ${width / 2} ${height / 2})">${upright}</g>` : upright;
  const body = [
    disc && `<circle cx="12" cy="12" r="${12 + room}" fill="${disc}"/>`,
    hasShadow ? `${shadow}<g filter="url(#shadow)">${drawn}</g>` : drawn,
  ];
  const edge = room + margin;
  return picture(`${place}${file}`, {
    body: body.filter(Boolean).join(''),
    viewBox: `${-edge} ${-edge} ${width + 2 * edge} ${height + 2 * edge}`,
    width: size * 3,
    height: Math.round((size * 3 * height) / width),
  });
}

/** Icons that are served as they are drawn. */
const tabIcons: [file: string, drawing: string, colour: string][] = [
  ['ic_tab_home_def', 'tab-home', '#A7A7AC'],
  ['ic_tab_home_sel', 'tab-home-selected', '#FFFFFF'],
  ['ic_tab_asset_def', 'tab-works', '#A7A7AC'],
  ['ic_tab_asset_sel', 'tab-works-selected', '#FFFFFF'],
];

export const iconFiles: AssetFile[] = [
  ...(await Promise.all(icons.map((icon) => iconFile(icon)))),
  ...(await Promise.all(stickerIcons.map((icon) => iconFile(icon, '')))),
  ...tabIcons.map(([file, drawing, colour]) => ({
    path: `images/svg/${file}.svg`,
    make: async () => (await drawingSource(drawing)).replaceAll('currentColor', colour),
  })),
];
