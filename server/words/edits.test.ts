import { expect, it } from 'vitest';
import { readEdit, wishesIn } from './edits.ts';

/** All that a sentence wants, as one line. */
function wanted(sentence: string): string {
  const { paints, place, hour, season, weather, edits, styles, added, form, things } = readEdit(sentence);
  const colors = paints.map(({ part = 'all', color }) => `${part} ${color}`);
  return [
    ...colors,
    place,
    hour,
    season,
    weather,
    ...edits,
    ...styles,
    form,
    ...new Set([...things.map(({ name }) => name), ...added]),
  ]
    .filter(Boolean)
    .join(', ');
}

it.each([
  ['Make the hair purple and the dress white', 'hair purple, clothes white'],
  ['Haare lila und das Kleid weiß', 'hair purple, clothes white'],
  ['les cheveux violets et la robe blanche', 'hair purple, clothes white'],
  ['el pelo morado y el vestido blanco', 'hair purple, clothes white'],
  ['cabelo roxo e vestido branco', 'hair purple, clothes white'],
  ['紫色的头发和白色的裙子', 'hair purple, clothes white'],
  ['紫色的頭髮和白色的裙子', 'hair purple, clothes white'],
  ['紫の髪と白いドレス', 'hair purple, clothes white'],
  ['보라색 머리와 흰색 드레스', 'hair purple, clothes white'],
  ['ผมสีม่วงและชุดสีขาว', 'hair purple, clothes white'],
  ['make it autumn and cut it square', 'autumn, cut, square, 1'],
  ['black and white, mirrored, 4:5', 'colorless, mirror, 0.8'],
  ['hell und quadratisch zuschneiden', 'brighter, square, cut, 1'],
  ['背景をぼかして', 'blur'],
  ['put me on a beach at night', 'beach, night'],
  ['add an elephant', 'elephant'],
  ['a red car', 'car'],
])('"%s" wants %s', (sentence, expected) => expect(wanted(sentence)).toBe(expected));

it.each([
  ['above the clouds', 'clouds, aloft'],
  ['über den Wolken', 'clouds, aloft'],
  ['雲の上に', 'clouds, aloft'],
  ['구름 위에', 'clouds, aloft'],
  ['a white silk dress in a meadow', 'clothes white, meadow'],
  ['make the sky pink', 'sky pink'],
  ['blue eyes and red lips', 'eyes blue, lips red'],
  ['zaubere mir ein Lächeln', 'smile'],
  ['make me look more serious', 'serious'],
  ['ferme les yeux', 'calm'],
  ['びっくりした顔にして', 'surprised'],
  ["it's too dark", 'brighter'],
  ['金髪にして', 'hair gold'],
  ['supprime le fond', 'without'],
  ['smooth my skin', ''],
  ['make the left side brighter', 'brighter'],
  ['make it less blurry', 'sharper'],
  ['weniger hell', 'darker'],
  ['the photo is too yellow', 'cooler'],
  ['make me blonde', 'hair gold'],
  ['darker skin', 'skin brown'],
  ['restore this old photo', 'restored'],
  ['눈 파란색으로', 'eyes blue'],
  ['눈 오게 해줘', 'winter, snow'],
  ['サイバーパンク風', 'neon'],
  ['証明写真', 'studio, closer'],
  ['歯を白くして', 'teeth white'],
  ['put me on a beach with sunglasses', 'beach, sunglasses'],
  ['sans lunettes', ''],
  ['remove grain and noise', 'sharper'],
  ['make the wall blue', 'wall blue'],
  ['Mach die Wand blau', 'wall blue'],
  ['give the photo a blue tint', 'all blue'],
  ['把照片变成蓝色', 'all blue'],
  ['add some flowers in my hair', 'flower, crown'],
  ['Blumen im Haar', 'flower, crown'],
  ['give me a flower crown', 'flower, crown'],
  ['make it look like a film', 'cinematic'],
  ['a christmas background', 'winter'],
  ['make my hair longer', 'longer'],
  ['a red hat', 'hat'],
  ['put a winter hat on me', 'beanie'],
  ['a party hat and make it black and white', 'colorless, partyHat'],
  ['ajoute une casquette rouge', 'cap'],
  ['把头发变长', 'longer'],
  ['make my legs longer', ''],
])('"%s" means %s', (sentence, expected) => expect(wanted(sentence)).toBe(expected));

it.each([
  ['make it autumn and give me a beard', 'make it autumn', ['give me a beard']],
  ['Mach es heller, dann gib mir einen Bart', 'Mach es heller', ['gib mir einen Bart']],
  ['black and white, please, and keep the rest', 'black and white, please, and keep the rest', []],
  ['remove the background', 'remove the background', []],
  ['remove the people in the background', '', ['remove the people in the background']],
  ['add an elephant', '', ['add an elephant']],
  ['on a beach, with a dog', 'on a beach, with a dog', []],
  ['留胡子，黑白', '黑白', ['留胡子']],
  ['make my hat blue', '', ['make my hat blue']],
  ['setz mir einen roten Hut auf', 'setz mir einen roten Hut auf', []],
  ['add a chef hat', '', ['add a chef hat']],
  ['remove wrinkles', 'remove wrinkles', []],
  ['take off my hat', '', ['take off my hat']],
  ['メガネを外して', '', ['メガネを外して']],
  ['happy birthday', '', ['happy birthday']],
  ['背景を海にして、お願いします', '背景を海にして、お願いします', []],
  ['un chien à côté de moi', '', ['un chien à côté de moi']],
  ['make the door blue', '', ['make the door blue']],
  ['ドアを青くして', '', ['ドアを青くして']],
])('of "%s" it knows "%s"', (sentence, known, unknown) =>
  expect(wishesIn(sentence, () => false)).toEqual({ known, unknown }),
);
