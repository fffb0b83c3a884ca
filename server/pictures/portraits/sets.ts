/** How a portrait is made of a selfie. */
export interface Sitting {
  /** The look's template, and which of its pictures. */
  look: number;
  variant?: number;
}

const journeys: Sitting[] = [
  { look: 109 },
  { look: 101 },
  { look: 116, variant: 1 },
  { look: 102 },
  { look: 133, variant: 1 },
  { look: 104, variant: 1 },
  { look: 125, variant: 1 },
  { look: 108, variant: 3 },
  { look: 112, variant: 1 },
  { look: 107, variant: 3 },
];

const artists: Sitting[] = [
  { look: 119 },
  { look: 124 },
  { look: 113 },
  { look: 106 },
  { look: 126 },
  { look: 121 },
  { look: 105 },
  { look: 114 },
  { look: 118, variant: 1 },
  { look: 120, variant: 1 },
];

const profiles: Sitting[] = [
  { look: 120 },
  { look: 105, variant: 1 },
  { look: 101, variant: 1 },
  { look: 121, variant: 3 },
  { look: 126, variant: 1 },
  { look: 104, variant: 1 },
  { look: 119, variant: 1 },
  { look: 120, variant: 3 },
  { look: 102, variant: 1 },
  { look: 113, variant: 1 },
];

export interface PortraitTemplate extends Sitting {
  id: number;
  sex?: 'female' | 'male';
}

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
