import { expect, it } from 'vitest';
import { readEdit } from '../../words/edits.ts';
import { Refusal } from '../refusal.ts';
import { sceneOf } from './background.ts';

const sceneFor = (words: string) => sceneOf(words, readEdit(words), 0);

it.each([
  ['add balloons', 'party-balloons-1'],
  ['make the background a birthday party', 'party-balloons-1'],
  ['背景を誕生日パーティーにして', 'party-balloons-1'],
  ['on a beach with balloons', 'beach-day-1'],
])('"%s" is seen in the view %s', (words, view) => expect(sceneFor(words)).toMatchObject({ view }));

it('shows no party to who wants a birthday cake', () =>
  expect(() => sceneFor('a birthday cake in the background')).toThrow(Refusal));
