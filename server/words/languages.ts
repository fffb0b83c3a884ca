import type { Table } from './table.ts';
import { de } from './tables/de.ts';
import { en } from './tables/en.ts';
import { es } from './tables/es.ts';
import { fr } from './tables/fr.ts';
import { ja } from './tables/ja.ts';
import { ko } from './tables/ko.ts';
import { pt } from './tables/pt.ts';
import { th } from './tables/th.ts';
import { zh } from './tables/zh.ts';

/** How the form of a word changes: what its end turns into. The second list is of plurals. */
type Change = readonly [end: RegExp, others: string, plurals?: string];

export interface Language {
  table: Table;
  /** A color or a number is said before the thing that it belongs to. */
  isColorFirst: boolean;
}

export interface SpacedLanguage extends Language {
  /** Small words, by which the language is known. They mean nothing else. */
  small: string;
  changes: readonly Change[];
  /** Joins words into one, as in "Winterwald". */
  isJoining?: boolean;
}

/** Languages in Latin letters, without accents. */
export const spaced: readonly SpacedLanguage[] = [
  {
    table: en,
    isColorFirst: true,
    small:
      'a an the of in on at with and is are its his her their by from into over under through near while to for me my it make this more photo picture image everything whole tint tone filter please can you turn change color colour look',
    changes: [
      [/([^aeiou])y$/, '$1ied $1ying', '$1ies'],
      [/e$/, 'ing ed', 'es'],
      [/([aeiou])([bdgmnprt])$/, '$1$2$2ing $1$2$2ed $1$2ing $1$2ed', '$1$2s'],
      [/([sxz]|[cs]h)$/, '$1ing $1ed', '$1es'],
      [/$/, 'ing ed', 's es'],
    ],
  },
  {
    table: de,
    isColorFirst: true,
    small:
      'der die das den dem des ein eine einen einem einer eines und im in am auf mit unter uber durch vor nach ist sind zum zur bei aus von es sich mir mich mein meine meinen mach mache foto bild alles ganze ton farbton filter bitte kannst du farbe',
    changes: [
      [/(?<=...)en$/, 't e end ende enden ender endes'],
      [/e$/, 'er es em', 'en'],
      [/s$/, 'ses', 'se sen ser'],
      [/$/, 'es em', 's e er en n ern'],
    ],
    isJoining: true,
  },
  {
    table: fr,
    isColorFirst: false,
    small:
      'le la les l un une des du de d et dans sur sous avec au aux en est sont qui a son sa ses par pres devant moi mon ma mes ce cette plus photo image tout toute ton teinte filtre couleur rends mets',
    changes: [
      [/(?<=...)er$/, 'e ent ant eant', 'ers'],
      [/al$/, 'ale ales', 'aux'],
      [/e$/, 'ee', 'es ees'],
      [/([sx])$/, '$1e $1es'],
      [/$/, 'e es', 's x'],
    ],
  },
  {
    table: es,
    isColorFirst: false,
    small:
      'el la los las un una de del y en con por sobre bajo al es son que su sus se entre hacia junto me mi mis este esta mas foto imagen todo toda tono filtro color pon haz cambia',
    changes: [
      [/(?<=...)ar$/, 'a an ando', 'ares'],
      [/er$/, 'e en iendo', 'eres'],
      [/ir$/, 'e en iendo'],
      [/o$/, 'a as ito ita', 'os itos itas'],
      [/a$/, 'ita', 'as itas'],
      [/z$/, '', 'ces'],
      [/([aeiu])$/, '', '$1s'],
      [/$/, 'a as', 'es'],
    ],
  },
  {
    table: pt,
    isColorFirst: false,
    small:
      'o a os as um uma de do da dos das e em no na nos nas com por sob sobre ao pelo pela que seu sua se entre me meu minha meus minhas este esta mais foto imagem tudo toda tom filtro cor deixa faz muda',
    changes: [
      [/(?<=...)ar$/, 'a am ando', 'ares'],
      [/er$/, 'e em endo', 'eres'],
      [/ir$/, 'e em indo'],
      [/ao$/, '', 'oes aes aos'],
      [/m$/, '', 'ns'],
      [/l$/, '', 'is'],
      [/o$/, 'a as inho inha', 'os inhos inhas'],
      [/a$/, 'inha', 'as inhas'],
      [/([aeiu])$/, '', '$1s'],
      [/$/, 'a as', 'es'],
    ],
  },
];

export const thai: Language = { table: th, isColorFirst: false };
export const korean: Language = { table: ko, isColorFirst: true };
export const japanese: Language = { table: ja, isColorFirst: true };
export const chinese: Language = { table: zh, isColorFirst: true };
