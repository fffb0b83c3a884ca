import type { Profile } from './profile.ts';

/** No two have the same ground, light and crop. */
export const profiles: Profile[] = [
  {
    name: 'White Studio',
    ground: { wall: '#f4f3f0' },
    format: 'square',
    light: { key: [0.8, 0.8, 0.8], from: [0.35, -0.4, 0.6], around: [0.7, 0.7, 0.7], level: 1.1 },
    film: { vignette: 0 },
  },
  {
    name: 'Window Light',
    ground: { wall: '#b7a795', shade: 'window' },
    format: 'tall',
    isMirrored: true,
    light: { key: [1.35, 1.18, 0.95], from: [0.9, -0.2, 0.4], around: [0.4, 0.4, 0.42], level: 1.08 },
  },
  {
    name: 'Golden Hour',
    ground: { view: 'meadow-dusk-2', soft: 0.014 },
    format: 'square',
    light: { key: [1.5, 1, 0.62], from: [0.85, -0.2, 0.3], around: [0.6, 0.5, 0.42], level: 1 },
    hasSun: true,
  },
  {
    name: 'Sunny Wall',
    ground: { wall: '#e8a92f', shade: 'palms' },
    format: 'tall',
    light: { key: [1.4, 1.25, 1.02], from: [0.75, -0.4, 0.4], around: [0.55, 0.5, 0.42], level: 1.05 },
  },
  {
    name: 'Black and White',
    ground: { view: 'studio-6', soft: 0.01 },
    format: 'tall',
    zoom: 1.22,
    isMirrored: true,
    light: { key: [1.4, 1.4, 1.4], from: [0.9, -0.35, 0.4], around: [0.35, 0.35, 0.35], level: 1.08 },
    film: { saturation: 0, contrast: 1.12, grain: 0.03, vignette: 0.3 },
  },
  {
    name: 'Rainbow',
    ground: { room: [0.8, 0.8, 0.82] },
    format: 'square',
    light: { key: [0.8, 0.77, 0.72], from: [0.6, -0.5, 0.5], around: [0.6, 0.6, 0.6], level: 1.04 },
    falls: 'prism',
  },
  {
    name: 'Two Lamps',
    ground: { room: [0.25, 0.25, 0.25] },
    format: 'square',
    zoom: 1.12,
    light: { key: [1.1, 1.1, 1.1], from: [0.6, -0.2, 0.6], around: [0.5, 0.5, 0.5], level: 1.05 },
    falls: 'lamps',
    isInColour: true,
  },
  {
    name: 'City Lights',
    ground: { view: 'neon-1', soft: 0.012 },
    format: 'square',
    isMirrored: true,
    light: {
      key: [1.3, 0.95, 0.75],
      fill: [0.2, 0.35, 0.7],
      from: [0.85, -0.3, 0.4],
      around: [0.45, 0.45, 0.52],
      level: 0.97,
    },
  },
  {
    name: 'Instant Photo',
    ground: { room: [2.2, 2.3, 2.1] },
    format: 'card',
    hasLeak: true,
    light: { key: [1.05, 1, 0.9], from: [0.2, -0.3, 0.8], around: [0.5, 0.48, 0.42], level: 1.05 },
    film: { saturation: 0.9, contrast: 1.02, shadows: [0.03, 0.022, 0.04], lights: [1, 0.96, 0.86], vignette: 0.35 },
  },
  {
    name: 'Sticker',
    ground: { sticker: '#dd6254' },
    format: 'square',
    isMirrored: true,
    light: { key: [0.8, 0.78, 0.76], from: [0.6, -0.4, 0.5], around: [0.6, 0.58, 0.57], level: 1.06 },
  },
];

/** Some of the artists print. */
const forPrint: Omit<Profile, 'name' | 'format'> = {
  ground: { wall: '#f4f3f0' },
  light: { key: [1.3, 1.3, 1.3], from: [0.9, -0.3, 0.35], around: [0.4, 0.4, 0.4], level: 1.1 },
  film: { saturation: 0, contrast: 1.1, vignette: 0, grain: 0 },
};
export const poster: Profile = { ...forPrint, name: 'Two Inks', format: 'square', printed: 'poster' };
export const banknote: Profile = {
  ...forPrint,
  name: 'Banknote',
  format: 'square',
  light: { key: [0.8, 0.8, 0.8], from: [0.4, -0.4, 0.7], around: [0.7, 0.7, 0.7], level: 1.1 },
  printed: 'banknote',
};
