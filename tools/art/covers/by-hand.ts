/*
 * Pairs drawn portraits with the recipes that turn them into covers. An entry is a function that
 * waits for a size, so building the table draws nothing. Where a cover also has a picture under
 * the same name with "-before", both use one and the same portrait, so that they can be compared.
 */
import { cast } from '../../../server/art/people/cast.ts';
import { made } from './by-recipe.ts';
import { type Draw, type Pose, photoOf } from './compose.ts';

/**
 * Shared by most portraits here; the ones that leave it out get whatever place photoOf gives by
 * itself.
 */
const close: Pose = { x: 0.47, y: 0.45, head: 0.42 };

/**
 * Used twice below, as the input of the recipe and as the picture before it; a change here changes
 * both.
 */
const ada = photoOf([
  { look: { ...cast.ada, mouth: 'happy01' }, outfit: 'sweater', colors: ['#7d8b8e'], lean: -4, build: 0.88 },
  close,
]);
/**
 * Also serves both sides of a pair, so the cover and its picture before must be made again
 * together.
 */
const otto = photoOf([
  { look: { ...cast.otto, brows: 5 }, outfit: 'coat', colors: ['#7a3024', '#f0e8da'], lean: -3, mirrored: true },
  close,
]);

/** What the looks that draw a photo anew make of drawn people. */
export const drawnCovers: Record<string, Draw> = {
  'paper-cut': made(
    { template: 103 },
    photoOf([{ look: cast.yuki, outfit: 'sweater', colors: ['#2f8f8a'], build: 0.86 }, close]),
  ),
  'stained-glass': made(
    { template: 106 },
    photoOf([{ look: cast.rosa, outfit: 'kimono', colors: ['#3a5fc8', '#e2b04a'], build: 0.86 }]),
  ),
  'double-exposure': made({ template: 110 }, ada),
  'double-exposure-before': ada,
  woodblock: made(
    { template: 111 },
    photoOf([{ look: cast.nia, outfit: 'kimono', colors: ['#d9503a', '#f4e8d4', '#7d2a52'], build: 0.8 }, close]),
  ),
  'old-master': made({ template: 113 }, otto),
  'old-master-before': otto,
  'pixel-quest': made({ template: 114 }, photoOf([{ look: cast.kai, outfit: 'hoodie', colors: ['#3a6fd8'] }])),
  'pop-dots': made(
    { template: 118 },
    photoOf([
      {
        look: { ...cast.mia, hair: 21, hairColor: '#c9953a', mouth: 'happy05' },
        outfit: 'tee',
        colors: ['#3fb4d9'],
        build: 0.86,
      },
      close,
    ]),
  ),
  watercolor: made(
    { template: 119 },
    photoOf([{ look: cast.mia, outfit: 'sweater', colors: ['#5fa0c9'], build: 0.86 }, close]),
  ),
  charcoal: made(
    { template: 122 },
    photoOf([{ look: { ...cast.noor, hairColor: '#4e2c22' }, outfit: 'tee', colors: ['#d8d0c4'], build: 0.86 }, close]),
  ),
  'comic-hero': made(
    { template: 124 },
    photoOf([
      {
        look: { ...cast.ada, mouth: 'happy05' },
        outfit: 'hero',
        colors: ['#2f5fc8', '#d9362f', '#ffd23e'],
        build: 0.88,
      },
      close,
    ]),
  ),
};
