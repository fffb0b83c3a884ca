/** In a look of the studio, and which of its pictures. */
interface InLook {
  /** Else it has that of the look. */
  name?: string;
  look: number;
  variant?: number;
}

/** Before a rendered view. */
export interface AtPlace {
  name: string;
  view: string;
  isColourless?: true;
  /** In focus, however close the face is. */
  isSharp?: true;
}

/** How a portrait is made of a selfie. */
type Sitting = InLook | AtPlace;

/** All that is to be seen of a journey is beside a head: it is in focus, and no two have the same colours. */
const journeys: Sitting[] = [
  { name: 'Northern Lights', view: 'arctic-night-aurora-3', isSharp: true },
  { name: 'Beach', view: 'beach-day-1', isSharp: true },
  { name: 'Paris', view: 'paris-night-2', isSharp: true },
  { name: 'Dune Sea', view: 'desert-day-3', isSharp: true },
  { name: 'Neon Rain', view: 'neon-1', isSharp: true },
  { name: 'Village', view: 'village-day-1', isSharp: true },
  { name: 'Mountains', view: 'mountains-day-winter-1', isSharp: true },
  { name: 'Petal Season', view: 'petals-day-1', isSharp: true },
  { name: 'Lavender', view: 'flowers-day-2', isSharp: true },
  { name: 'Autumn Forest', view: 'forest-day-autumn-1', isSharp: true },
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

const profiles: Sitting[] = [
  { name: 'Studio Light', view: 'studio-3' },
  { name: 'Window Light', view: 'room-day-1' },
  { name: 'Golden Hour', view: 'city-dusk-3' },
  { name: 'Café', view: 'cafe-night-1' },
  { name: 'Black and White', view: 'studio-3', isColourless: true },
  { name: 'Park', view: 'forest-day-3' },
  { name: 'Blue Canvas', view: 'studio-2' },
  { name: 'Beach', view: 'beach-dawn-2' },
  { name: 'Mountains', view: 'mountains-day-2' },
  { name: 'City', view: 'city-night-2' },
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
