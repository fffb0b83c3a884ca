import type { AtPlace } from './at-place.ts';

/** In a look of the studio, and which of its pictures. */
interface InLook {
  /** Else it has that of the look. */
  name?: string;
  look: number;
  variant?: number;
}

/** How a portrait is made of a selfie. */
type Sitting = InLook | AtPlace;

const journeys: AtPlace[] = [
  { name: 'Northern Lights', view: 'arctic-night-aurora-3', composition: 'beside', horizon: 0.7 },
  { name: 'Beach', view: 'beach-dusk-1', composition: 'beside' },
  { name: 'Paris', view: 'paris-night-2', composition: 'beside', isTurned: true, horizon: 0.6 },
  { name: 'Dune Sea', view: 'desert-dusk-1', composition: 'beside' },
  { name: 'Neon Rain', view: 'neon-1', composition: 'beside', isTurned: true },
  { name: 'Village', view: 'village-dusk-1', composition: 'beside' },
  { name: 'Mountains', view: 'lake-dusk-2', composition: 'beside', isTurned: true },
  { name: 'Petal Season', view: 'petals-day-1', composition: 'beside' },
  { name: 'Lavender', view: 'flowers-dusk-2', composition: 'beside', isTurned: true, horizon: 0.4 },
  { name: 'Autumn Forest', view: 'forest-dusk-autumn-1', composition: 'close' },
];

/** Techniques that suit close faces: stained glass, pixels and cut paper made masks of them. */
const artists: Sitting[] = [
  { look: 119, variant: 1 },
  { look: 124, variant: 2 },
  { look: 113, variant: 2 },
  { look: 111, variant: 2 },
  { look: 122 },
  { look: 118, variant: 1 },
  { look: 112 },
  { name: 'Red Chalk', look: 122, variant: 2 },
  { name: 'Pop Star', look: 118 },
  { name: 'Summer Evening', look: 113, variant: 3 },
];

const profiles: AtPlace[] = [
  { name: 'Studio Light', view: 'studio-3', composition: 'before' },
  { name: 'Window Light', view: 'room-day-1', composition: 'before' },
  { name: 'Golden Hour', view: 'city-dusk-3', composition: 'before', zoom: 1.1 },
  { name: 'Café', view: 'cafe-night-1', composition: 'before' },
  { name: 'Black and White', view: 'studio-3', composition: 'before', zoom: 1.1, isColourless: true },
  { name: 'Park', view: 'forest-day-3', composition: 'before' },
  { name: 'Blue Canvas', view: 'studio-2', composition: 'before', zoom: 1.1 },
  { name: 'Beach', view: 'beach-dawn-2', composition: 'before' },
  { name: 'Mountains', view: 'mountains-day-2', composition: 'before' },
  { name: 'City', view: 'city-night-2', composition: 'before', zoom: 1.1 },
];

export type PortraitTemplate = Sitting & { id: number; sex?: 'female' | 'male' };

const numbered = (first: number, row: readonly Sitting[], sex?: PortraitTemplate['sex']): PortraitTemplate[] =>
  row.map((sitting, place) => ({ ...sitting, id: first + place, ...(sex && { sex }) }));

/** Any two portraits of a set differ in place, light or technique. */
export const portraitSets = [
  { name: 'Ten Journeys', templates: numbered(241, journeys) },
  { name: 'Ten Artists', templates: numbered(211, artists) },
  {
    name: 'New Profile Pictures',
    templates: [...numbered(221, profiles, 'female'), ...numbered(231, profiles, 'male')],
  },
];

export const portraitTemplates = portraitSets.flatMap(({ templates }) => templates);
