/** In a look of the studio, and which of its pictures. */
interface InLook {
  look: number;
  variant?: number;
}

/** Before a rendered view. */
export interface AtPlace {
  name: string;
  view: string;
  isColourless?: true;
}

/** How a portrait is made of a selfie. */
type Sitting = InLook | AtPlace;

const journeys: Sitting[] = [
  { name: 'Northern Lights', view: 'lake-night-aurora-1' },
  { name: 'Beach', view: 'beach-day-1' },
  { name: 'Paris', view: 'paris-night-1' },
  { look: 116, variant: 1 },
  { look: 102 },
  { name: 'Village', view: 'village-dusk-1' },
  { look: 133 },
  { look: 108 },
  { name: 'Lavender', view: 'flowers-day-2' },
  { look: 104 },
];

const artists: Sitting[] = [
  { look: 119, variant: 1 },
  { look: 124 },
  { look: 113, variant: 2 },
  { look: 111 },
  { look: 122 },
  { look: 118, variant: 1 },
  { look: 103 },
  { look: 114 },
  { look: 110 },
  { look: 106 },
];

const profiles: Sitting[] = [
  { name: 'Studio Light', view: 'studio-3' },
  { name: 'Window Light', view: 'room-day-1' },
  { name: 'Golden Hour', view: 'city-dusk-3' },
  { name: 'Café', view: 'cafe-night-1' },
  { name: 'Black and White', view: 'studio-6', isColourless: true },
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
