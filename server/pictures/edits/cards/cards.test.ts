import { expect, it } from 'vitest';
import { presets } from '../../../../src/features/tools/chat-edit/presets.ts';
import { cardFor } from './cards.ts';

it.each(presets)('has a maker for the card "$label"', ({ prompt }) => expect(cardFor(prompt)).toBeDefined());
