import { piecesOf } from './edits.ts';
import { mentionsIn } from './mentions.ts';
import type { Color } from './table.ts';

export type Spot = 'top' | 'middle' | 'bottom';

/** Words that somebody wants to have on the picture. */
export interface Writing {
  /** Empty where nobody can tell from the wish what they are. */
  text: string;
  spot?: Spot | undefined;
  color?: Color | undefined;
}

interface Way {
  /** What stands before the text, or after it. */
  before?: RegExp;
  after?: RegExp;
  /** Where and how it is to be written: no part of the text either. */
  aside: RegExp;
}

/** How one asks for it, a row for each language or two that say it alike. */
const ways: readonly Way[] = [
  {
    before:
      /\b(write|(add|put|insert|with|have)( \w+){0,3} (text|caption|words?|title|lettering))\b( (the|a) (text|words?|phrase))?( (that )?(saying|says?|reading|reads?))?:?/i,
    aside:
      /please|(on|in|at|to|onto|across|over)( the| this| my)? (it|photo|picture|image|pic|top|bottom|middle|cent(er|re)|(\w+ )*(letters|font|writing))( of (it|(the|this|my) \w+))?/i,
  },
  {
    before:
      /\b(schreib(en|e)?|(füge?|setze?|mache?|packe?)( \p{L}+){0,3} (text|schriftzug|titel))(?!\p{L})( mir| mal| bitte)*( (den|die|das) (text|worte?))?:?/iu,
    aside:
      /bitte|mal|ganz|oben|unten|mittig|drauf|darauf|rein|hinein|hin|dazu|hinzu|da?r(über|unter)|(auf|in|an|über|unter)( das| dem| die| der| den| mein)? (bild|foto|mitte|(\p{L}+ )*(schrift|buchstaben))/iu,
  },
  {
    before:
      /(?<!\p{L})(escr[ií]b[ea](me|le)?|escribir|(pon(le|me|er)?|añad[ea]|agreg[ae]|añadir)( \p{L}+){0,2} (texto|frase|título|palabras?))(?!\p{L})( (el|la) (texto|frase|palabra))?( que (diga|dice))?:?/iu,
    aside:
      /por favor|arriba|abajo|encima|(en|sobre|con)( la| el| mi| esta)? (foto|imagen|medio|centro|parte (superior|inferior|de (arriba|abajo))|letras( \p{L}+)*)/iu,
  },
  {
    before:
      /(?<!\p{L})([ée]cri([st]|vez|re)|(ajoute[rz]?|mets|mettre|mettez)( \p{L}+){0,2} (texte|mots?|titre|légende))(?!\p{L})( (le|les) (texte|mots?))?( qui dit)?:?/iu,
    aside:
      /s['’]il (te|vous) pla[iî]t|dessus|en (haut|bas)|au (milieu|centre)|(sur|dans) (la |ma |cette |l['’])(photo|image)|en (\p{L}+ )*lettres( \p{L}+)*/iu,
  },
  {
    before:
      /(?<!\p{L})(escrev[ae]r?|(coloc[ae]r?|coloque|põe|ponha|adicion[ae]r?)( \p{L}+){0,2} (texto|frase|título|palavras?))(?!\p{L})( (o|a) (texto|frase|palavra))?( (que diz|dizendo))?:?/iu,
    aside:
      /por favor|aí|em cima|em ?baixo|(no|na|com)( minha)? (foto|imagem|topo|alto|meio|centro|parte (superior|inferior|de (cima|baixo))|letras( \p{L}+)*)/iu,
  },
  {
    after: /((って|と)書|(という|の)?(文字|言葉)を(書|入れ|いれ|追加|載せ))\p{L}*/u,
    aside: /((写真|画像)の?)?(上|下|真ん中|中央)(の方)?[にへ]|(写真|画像)[にへ]|[白黒赤青緑金]い?(文字|字)で|大きく/u,
  },
  {
    after: /\s*(이?라고|이?라는 (글씨|글자|글|문구)[을를]?|(글씨|글자|문구|텍스트)[을를]?)\s*(써|쓰|적|넣|추가).*/u,
    aside: /((사진|이미지)\s?)?(위|아래|밑|가운데)(쪽)?에|(사진|이미지)에|\p{L}+색?\s?글씨로|크게/u,
  },
  {
    // Other words have the sign too: portrait, close-up, sketch.
    before: /(?<![特速描手])[写寫](?![真实實意生])[上下着著]?|打上|[加放]上?(文字|字)[:：]?/u,
    aside:
      /[请請]|[帮幫]我|在?([图圖照相]片?)?的?(上方|下方|上面|下面|[顶頂]部|底部|中[间間央]|上)|用\p{L}色的?字?|[这這]?[几幾一二两三四五六七八][个個]字|字[样樣]/u,
  },
  {
    before: /(เขียน|พิมพ์)(ข้อความ|คำ)?(ว่า|\s)|(ใส่|เพิ่ม)(ข้อความ|ตัวหนังสือ|ตัวอักษร)(ว่า)?/u,
    aside: /(ไว้)?(ที่|ตรง)?(ด้าน|ข้าง)(บน|ล่าง)|(ไว้)?ตรงกลาง|(ลง)?(บน|ใน)(รูป|ภาพ)(ภาพ|นี้)?|ลงไป|ให้หน่อย|หน่อย|ด้วย/u,
  },
];

const spots: readonly [Spot, RegExp][] = [
  ['top', /top|oben|drüber|arriba|superior|haut|cima|alto|上|[顶頂]部|위|บน/i],
  ['bottom', /bottom|unten|unter|abajo|inferior|bas|baixo|下|底|아래|밑|ล่าง/i],
  ['middle', /middle|cent|mitt|medio|milieu|meio|中|真ん中|가운데|กลาง/i],
];

/** With these another wish begins. */
const orders =
  /^(please |also )?(make|put|add|give|change|remove|turn|blur|set|mach|setz|füg|gib|änder|entfern|pon|haz|cambi|quit|añad|mets|fai[st]|chang|enl[eè]v|ajout|coloc|faç|faz|mud|tir|deix|把|[给給]|[让讓]|[换換]|去|加|ทำ|ใส่|เปลี่ยน|ลบ)/i;

/** Who writes this hasn't said the words yet. */
const unsaid =
  /^(some|something|a|my|our|mein(en)?|etwas|einen|mi|algo|mon|quelque|un|meu|uma?|我的|私の|내|ชื่อ)?\s?(names?|text|message|quote|caption|thing|something|namen?|etwas|spruch|nombre|algo|texto|nom|chose|texte|nome|名前|名字|이름|ฉัน)?$/i;

const quoted = /["“„«「『]\s*(?<text>[^"”“»」』]+?)\s*["”“»」』]|(?<!\p{L})['‘](?<other>[^'’]+)['’](?!\p{L})/u;

/** Things that are said about letters, and not about the photo. */
const isOfLetters = (words: string) =>
  mentionsIn(words).mentions.every(({ kind, name }) => kind === 'color' || kind === 'action' || name === 'add');

const colorIn = (words: string) =>
  mentionsIn(words).mentions.find((one) => one.kind === 'color')?.name as Color | undefined;
const spotIn = (words: string) => spots.find(([, said]) => said.test(words))?.[0];

/** Takes away what stands around a text, and keeps it. */
function bare(words: string, aside: RegExp): { text: string; around: string } {
  let [text, around] = [words.trim(), ''];
  const ends = [`^(?:${aside.source})(?!\\p{L})`, `(?<!\\p{L})(?:${aside.source})[!?.]*$`];
  // Signs without spaces between them end nowhere else.
  const isJoined = /[^\p{Script=Latin}\p{P}\p{N}\s]/u.test(aside.source);
  const next = () => {
    for (const end of ends) {
      const match = new RegExp(isJoined ? end.replace(/\(\?<?!\\p\{L\}\)/, '') : end, 'iu').exec(text);
      if (match) return match;
    }
    const color = /\s(?:in|en|em) (\p{L}+)$/u.exec(text);
    return color && colorIn(color[1] as string) ? color : undefined;
  };
  for (let match = next(); match?.[0]; match = next()) {
    around += ` ${match[0]}`;
    text = `${text.slice(0, match.index)}${text.slice(match.index + match[0].length)}`.trim();
  }
  return { text, around };
}

interface Found {
  writing: Writing;
  /** The other wishes. */
  rest: string;
}

const found = (text: string, around: string, others: readonly (string | undefined)[]): Found => ({
  writing: { text, spot: spotIn(around), color: colorIn(around) },
  rest: others
    .map((words = '') => words.replace(/^[\s\p{P}]+/u, '').trim())
    .filter(Boolean)
    .join(', '),
});

function quotedIn(sentence: string): Found | undefined {
  const quote = quoted.exec(sentence);
  if (!quote) return undefined;
  const pieces = piecesOf(sentence.replace(quote[0], (all) => '§'.repeat(all.length)));
  const place = pieces.findIndex(({ words }) => words.includes('§'));
  const [own, before] = [pieces[place], pieces[place - 1]];
  const around = own?.words.replaceAll('§', ' ') ?? '';
  if (!own || !isOfLetters(around)) return undefined;
  const { text, other = '' } = quote.groups ?? {};
  return found(text ?? other, around, [sentence.slice(0, before?.end ?? 0), sentence.slice(own.end)]);
}

function plainIn(sentence: string): Found | undefined {
  const pieces = piecesOf(sentence);
  for (const { before, after, aside } of ways)
    for (const [place, { words, at, end }] of pieces.entries()) {
      const match = (before ?? after)?.exec(words);
      if (!match) continue;
      const [ahead, behind] = [words.slice(0, match.index), match.index + match[0].length];
      const next = pieces.slice(place + 1).find((piece) => after || orders.test(piece.words));
      const last = next?.at ?? (after ? end : sentence.length);
      const said = before ? sentence.slice(sentence.indexOf(words, at) + behind, last) : ahead;
      const { text, around } = bare(said.replace(/[\s,;，、.。?？]+((and|und|y|et|e)\s*)?$/u, ''), aside);
      const first = before ? bare(ahead, aside) : { text: '', around: '' };
      // "Can you" is no wish.
      const other = mentionsIn(first.text).mentions.length ? first.text : '';
      return found(
        unsaid.test(text) ? '' : text.replace(/^\p{Ll}/u, (letter) => letter.toUpperCase()),
        first.around + around,
        [sentence.slice(0, pieces[place - 1]?.end ?? 0), other, sentence.slice(last)],
      );
    }
  return undefined;
}

/** Finds what a sentence wants to have written on the picture, in any of the app's ten languages. */
export const writingIn = (sentence: string): Found | undefined =>
  quoted.test(sentence) ? quotedIn(sentence) : plainIn(sentence);
