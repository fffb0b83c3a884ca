import type { Color, Edit, Mention, Style } from './table.ts';

/** The word next to another one. Between two that are as near, the language says on which side it is. */
export function nearest<T extends Mention>(word: Mention, among: readonly T[], isBefore: boolean): T | undefined {
  const gap = ({ at, end }: Mention) =>
    (at >= word.end ? at - word.end : word.at - end) + (at > word.at === isBefore ? 0 : 0.5);
  return among.toSorted((a, b) => gap(a) - gap(b))[0];
}

/** Lighter skin has another color; the photo is as bright as before. */
const shades: Partial<Record<Mention['name'], Color>> = { brighter: 'white', darker: 'brown' };
export function withShades(mentions: Mention[]): Mention[] {
  const skins = mentions.filter(({ name }) => name === 'skin');
  return mentions.map((one) => {
    const color = shades[one.name];
    const isNear = skins.some(({ at, end }) => Math.max(one.at - end, at - one.end) < 8);
    return color && isNear ? { ...one, kind: 'color', name: color } : one;
  });
}

type Change = { kind: 'edit'; name: Edit } | { kind: 'style'; name: Style };
/** What less of something is. */
const lessOf: Partial<Record<Mention['name'], Change>> = {
  brighter: { kind: 'edit', name: 'darker' },
  darker: { kind: 'edit', name: 'brighter' },
  richer: { kind: 'edit', name: 'paler' },
  contrast: { kind: 'edit', name: 'paler' },
  paler: { kind: 'edit', name: 'richer' },
  warmer: { kind: 'edit', name: 'cooler' },
  cooler: { kind: 'edit', name: 'warmer' },
  blur: { kind: 'style', name: 'sharper' },
  grain: { kind: 'style', name: 'sharper' },
};
const flaws: readonly Mention['name'][] = ['blur', 'grain'];

/** "Less bright" is darker, and a photo without blur is sharper. */
export function lessened(own: Mention[]): Mention[] {
  const hasBackground = own.some(({ name }) => name === 'background');
  const turns = own.flatMap((word) => {
    if (word.name !== 'less' && (word.name !== 'without' || hasBackground)) return [];
    const among = own.filter(({ name }) => lessOf[name] && (word.name === 'less' || flaws.includes(name)));
    const found = nearest(word, among, true);
    return found ? [{ word, found }] : [];
  });
  return own.flatMap((one) => {
    if (one.name === 'less' || turns.some(({ word }) => word === one)) return [];
    return turns.some(({ found }) => found.name === one.name) ? [{ ...one, ...lessOf[one.name] } as Mention] : [one];
  });
}
