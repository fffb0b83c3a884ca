import { expect, test } from 'vitest';
import { dayText } from '../../common/days';
import { dueAtStart, dueOnReturn, type Marks, updateMode } from './due';

const tuesday = new Date(2026, 5, 16, 9);
const friday = new Date(2026, 5, 19, 23, 59);
const saturday = new Date(2026, 5, 20, 0, 1);
const sunday = new Date(2026, 5, 21, 12);
const at = (time: Date) => time.getTime();

const regular: Marks = {
  launches: 9,
  knowsHome: true,
  wereNotificationsOffered: true,
  cardsShownAt: at(tuesday),
  suggestionsDay: dayText(tuesday),
  wishTipShownAt: undefined,
};

test.each<[string, Partial<Marks>, Date, ReturnType<typeof dueAtStart>]>([
  ['the first start', { knowsHome: false, launches: 1, cardsShownAt: undefined }, tuesday, undefined],
  ['the second start', { launches: 2, wereNotificationsOffered: false, cardsShownAt: undefined }, tuesday, 'cards'],
  [
    'the fourth start',
    { launches: 4, wereNotificationsOffered: false, cardsShownAt: undefined },
    tuesday,
    'notifications',
  ],
  ['once notifications were offered', { launches: 4, cardsShownAt: undefined }, tuesday, 'cards'],
  ['the Friday after the cards', {}, friday, 'update'],
  ['the Saturday after the cards', {}, saturday, 'cards'],
  ['the Sunday after a Saturday with cards', { cardsShownAt: at(saturday) }, sunday, 'update'],
  ['the clock was set back by weeks', { cardsShownAt: at(new Date(2026, 8, 1)) }, tuesday, 'cards'],
])('at start: %s', (_, marks, now, expected) => {
  expect(dueAtStart({ ...regular, ...marks }, now)).toBe(expected);
});

test.each<[string, Partial<Marks>, Date, { repeats?: boolean; hasCards?: boolean }, ReturnType<typeof dueOnReturn>]>([
  ['the first run', { launches: 1, suggestionsDay: undefined }, tuesday, {}, undefined],
  ['the second run', { launches: 2, suggestionsDay: undefined }, tuesday, {}, 'suggestions'],
  ['the same day', {}, tuesday, {}, undefined],
  ['after midnight', {}, friday, {}, 'suggestions'],
  ['new cards', { cardsShownAt: undefined }, tuesday, { repeats: true }, 'cards'],
  ['no cards to show', { cardsShownAt: undefined }, tuesday, { repeats: true, hasCards: false }, 'wish'],
  ['a template drawn again and again', {}, tuesday, { repeats: true }, 'wish'],
  ['a wish tip six days ago', { wishTipShownAt: at(new Date(2026, 5, 10)) }, tuesday, { repeats: true }, undefined],
  ['a wish tip seven days ago', { wishTipShownAt: at(new Date(2026, 5, 9)) }, tuesday, { repeats: true }, 'wish'],
])('back from a result: %s', (_, marks, now, { repeats = false, hasCards = true }, expected) => {
  expect(dueOnReturn({ ...regular, ...marks }, now, { repeats, hasCards })).toBe(expected);
});

test.each([
  ['1.2', '1.2.0', '1.0', 0, undefined],
  ['1.9', '1.10', '1.0', 0, '2'],
  ['1.9', '1.10', '1.0', at(tuesday), undefined],
  ['1.9', '1.10', '1.9.1', at(tuesday), '3'],
  ['2.0', '1.10', '1.0', 0, undefined],
  ['1.9', 'next', '1.0', 0, undefined],
])(
  'version %s, with %s out and %s wanted, told at %i: mode %s',
  (installed, currentVersion, minVersion, told, mode) => {
    expect(updateMode(installed, { currentVersion, minVersion }, told, tuesday)).toBe(mode);
  },
);
