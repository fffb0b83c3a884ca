import type { AtPlace } from './at-place.ts';
import type { Profile } from './profile.ts';
import { banknote, poster, profiles } from './profiles.ts';

/** In a look of the studio, and which of its pictures. */
interface InLook {
  /** Else it has that of the look. */
  name?: string;
  look: number;
  variant?: number;
}

/** How a portrait is made of a selfie. */
type Sitting = InLook | AtPlace | Profile;

/** The same face ten times: what it is seen in has to change, from how near, and on which side. */
const journeys: AtPlace[] = [
  { name: 'Northern Lights', view: 'lake-night-aurora-2', horizon: 0.7 },
  { name: 'Beach', view: 'beach-dusk-1', sun: [0.845, 0.37] },
  {
    name: 'Paris',
    view: 'paris-night-2',
    isTurned: true,
    horizon: 0.6,
    film: { saturation: 0, contrast: 1.15, grain: 0.03 },
  },
  { name: 'Dune Sea', view: 'desert-dusk-2', isSeenMirrored: true, horizon: 0.55, isInMiddle: true },
  { name: 'Neon Rain', view: 'neon-1', isTurned: true },
  { name: 'Village', view: 'village-dusk-1', sun: [0.73, 0.33], zoom: 1.22 },
  { name: 'Mountains', view: 'lake-dusk-2', isTurned: true, sun: [0.73, 0.18] },
  { name: 'Petal Season', view: 'petals-night-1', isInMiddle: true },
  { name: 'Lavender', view: 'flowers-dusk-2', isTurned: true, horizon: 0.4, sun: [0.9, 0.15], zoom: 1.12 },
  { name: 'Tropical Island', view: 'beach-day-4', isSeenMirrored: true, isInstant: true },
];

/** Techniques that suit close faces: stained glass, pixels and cut paper made masks of them. */
const artists: Sitting[] = [
  { look: 119, variant: 1 },
  { look: 124, variant: 2 },
  { look: 113, variant: 2 },
  { look: 111, variant: 2 },
  { look: 122 },
  { look: 118, variant: 1 },
  poster,
  { name: 'Red Chalk', look: 122, variant: 2 },
  { name: 'Pop Star', look: 118 },
  banknote,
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
