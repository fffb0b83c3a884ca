import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { de } from '../../src/l10n/de';
import { en } from '../../src/l10n/en';
import { es } from '../../src/l10n/es';
import { fr } from '../../src/l10n/fr';
import { pt } from '../../src/l10n/pt';
import { GradientButton } from '../../src/ui/buttons';
import { TagText } from '../../src/ui/TagText';

const texts = [en, de, es, fr, pt]
  .flatMap((table) => Object.values(table))
  .filter((text): text is string => typeof text === 'string' && text.includes('<'))
  .slice(0, 50);

/** Gives the milliseconds until all 50 texts are laid out. */
function draw(view: (text: string) => ReactNode): number {
  const place = document.body.appendChild(document.createElement('div'));
  const root = createRoot(place);
  const start = performance.now();
  flushSync(() => root.render(texts.map(view)));
  const height = place.offsetHeight;
  const time = performance.now() - start;
  if (texts.length < 50 || height < 1000) throw new Error('not all texts were drawn');
  root.unmount();
  place.remove();
  return time;
}

export const drawButtons = (): number => draw((text) => <GradientButton key={text} label={text} onTap={() => {}} />);
export const drawTexts = (): number => draw((text) => <TagText key={text} text={text} onMarkupEvent={() => {}} />);
