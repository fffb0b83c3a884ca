import { type CSSProperties, type RefObject, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { systemClock } from '../../common/clock';
import { type PaintOrder, type PhotoDrawValues, usualDrawValues } from '../../data/photo-draw';
import { appPrefs } from '../../data/settings';
import { useTexts } from '../../l10n/texts';
import { usePageSignal } from '../../navigation/NavigatorView';
import type { PageProps } from '../../navigation/route';
import { appRouter, type magicConfigRoute, resultRoute } from '../../navigation/routes';
import { track } from '../../tracking/events';
import { AppImage } from '../../ui/AppImage';
import { BackAppBar } from '../../ui/BackAppBar';
import { showSpotlight, useSpotlightTarget } from '../../ui/Spotlight';
import { dismissAllToasts } from '../../ui/toasts';
import { GenerateBar, PromptField } from '../creation';
import { checkPromptBlockedWords } from '../jobs';
import styles from './MagicConfigPage.module.css';
import { askForMode, type MagicBrushMode, ModeTitle } from './ModeTitle';
import { type PaintChoice, PaintOptions } from './PaintOptions';
import { discard } from './painting';
import { trackDrawTap } from './track';

/** Lets the user say what the painted part becomes, and has it drawn. */
export function MagicConfigPage({ extra, close }: PageProps<typeof magicConfigRoute>) {
  const texts = useTexts();
  const page = usePageSignal();
  const [mode, setMode] = useState<MagicBrushMode>('advanced');
  const [prompt, setPrompt] = useState('');
  const [choice, setChoice] = useState<PaintChoice>({ mode: 'Balanced', modelId: 402 });
  const target = useSpotlightTarget<HTMLDivElement>('magic-prompt');
  const isDrawing = useRef(false);
  const field = useRef<HTMLTextAreaElement>(null);
  useGuide(setMode, field);

  function write(next: string): void {
    setPrompt(next);
    if (next) track('AIDAUuser_magicbrush_promptenter');
  }

  async function draw(): Promise<void> {
    if (isDrawing.current) return;
    isDrawing.current = true;
    try {
      if (!(await checkPromptBlockedWords(prompt)) || page.aborted) return;
      dismissAllToasts();
      const { template, photo, size, painting, origin, isForCaller } = extra;
      const paint: PaintOrder = { ...painting, ...choice, ...(mode === 'advanced' && { modelId: 403 }) };
      trackDrawTap(extra, paint);
      const values: PhotoDrawValues = { ...usualDrawValues, template, photo, size, prompt, paint };
      if (isForCaller) close(values);
      else await appRouter.push(resultRoute, {}, { values, origin });
    } finally {
      isDrawing.current = false;
    }
  }

  function leave(): boolean {
    void discard(extra);
    return true;
  }

  return (
    <div className={styles.page}>
      <BackAppBar title={<ModeTitle mode={mode} onChange={setMode} />} onBack={leave} />
      <main className={styles.preview}>
        <div style={{ '--ratio': extra.size.width / extra.size.height } as CSSProperties}>
          <AppImage source={extra.painting.preview} />
        </div>
      </main>
      <div className={styles.options}>
        <div ref={target}>
          <PromptField ref={field} value={prompt} onChange={write} />
        </div>
        {mode === 'general' && <PaintOptions choice={choice} onChange={setChoice} />}
      </div>
      <GenerateBar label={texts.draw} veiled={false} onTap={() => void draw()} />
    </div>
  );
}

type Field = RefObject<HTMLTextAreaElement | null>;

/** How long the page takes to come to rest. */
const arrival = 300;

/** Points to the field for the words. Who comes for the first time chooses a mode before. */
function useGuide(setMode: (mode: MagicBrushMode) => void, field: Field): void {
  const isShown = useRef(false);
  useEffect(
    () =>
      systemClock.after(arrival, () => {
        if (isShown.current) return;
        isShown.current = true;
        void guide(setMode, field);
      }),
    [setMode, field],
  );
}

async function guide(setMode: (mode: MagicBrushMode) => void, field: Field): Promise<void> {
  if (!appPrefs.magicAdvancedGuide.get()) return void pointToPrompt(field, 1000);
  const leave = pointToPrompt(field);
  const mode = await askForMode('advanced');
  void appPrefs.magicAdvancedGuide.set(false);
  if (mode !== 'general') return;
  // Its options move the field, and the light with it.
  flushSync(() => setMode(mode));
  leave();
  pointToPrompt(field);
}

/** Goes with a tap, which in the light is one on the field, or after some milliseconds. Gives a function that ends it before. */
function pointToPrompt(field: Field, ms?: number): () => void {
  let end = () => {};
  const answer = showSpotlight<true>(
    'magic-prompt',
    (close, { x, y, width, height }) => {
      end = close;
      return (
        <div className={styles.guide} onClick={() => close()}>
          <div style={{ left: x, top: y, width, height }} onClick={() => close(true)} />
        </div>
      );
    },
    { radius: 12, barrierColor: '#00000099' },
  );
  // What lies beneath takes no focus before it is drawn anew.
  void answer.then((isInLight) => isInLight && requestAnimationFrame(() => field.current?.focus()));
  if (ms) systemClock.after(ms, () => end());
  return () => end();
}
