import { TemplateId } from '../../src/data/codes.ts';
import type { DrawnStyle } from './drawn.ts';
import type { StageName } from './photos/away.ts';

/** What a template makes of photos, or of a video. */
export type Way =
  | { kind: 'living' | 'hug' | 'together' | 'change' }
  | { kind: 'away'; to: StageName }
  | { kind: 'drawn'; style: DrawnStyle };

export const ways: Record<string, Way | undefined> = {
  [TemplateId.livePhoto]: { kind: 'living' },
  301: { kind: 'away', to: 'cloud-flight' },
  302: { kind: 'away', to: 'night-drive' },
  303: { kind: 'away', to: 'first-snow' },
  304: { kind: 'away', to: 'petal-storm' },
  305: { kind: 'away', to: 'tidal-light' },
  306: { kind: 'away', to: 'starfall' },
  307: { kind: 'hug' },
  308: { kind: 'together' },
  309: { kind: 'change' },
  310: { kind: 'drawn', style: 'pencil' },
  311: { kind: 'drawn', style: 'comic' },
  312: { kind: 'drawn', style: 'neon' },
};
