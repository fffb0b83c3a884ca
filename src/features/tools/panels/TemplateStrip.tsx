import { type CSSProperties, type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { useValue } from '../../../common/signals';
import type { DrawModel } from '../../../data/draw-model';
import { haptics } from '../../../platform/haptics';
import { AppImage } from '../../../ui/AppImage';
import type { EditorSession } from '../engine/session';
import { Options } from './Options';
import type { OptionList } from './option-list';
import styles from './TemplateStrip.module.css';

interface TemplateStripProps {
  session: EditorSession;
  list: OptionList<DrawModel>;
  /** Of the template whose picture is seen. */
  chosenId: number | undefined;
  onChoose(template: DrawModel): void;
  /** Width of a cover divided by its height. */
  ratio?: number;
  /** Stands in the place of a template's own cover. */
  coverOf?(template: DrawModel): string | undefined;
  /** Lies on the lower corner of a cover. */
  badge?(template: DrawModel): ReactNode;
}

/** The looks that a tool offers, side by side. */
export function TemplateStrip(props: TemplateStripProps) {
  return <Options list={props.list}>{(templates) => <Strip {...props} templates={templates} />}</Options>;
}

function Strip({
  session,
  templates,
  chosenId,
  onChoose,
  ratio = 1,
  coverOf,
  badge,
}: TemplateStripProps & { templates: readonly DrawModel[] }) {
  const isBusy = useValue(session.jobs.isBusy);
  const strip = useRef<HTMLDivElement>(null);
  useChoiceToBegin(session, templates, onChoose);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every choice comes to the middle
  useEffect(() => {
    const chosen = strip.current?.querySelector('[aria-pressed="true"]');
    chosen?.scrollIntoView({ inline: 'center', block: 'nearest', behavior: 'smooth' });
  }, [chosenId]);
  return (
    <div
      ref={strip}
      className={styles.strip}
      style={{ '--ratio': ratio } as CSSProperties}
      data-busy={isBusy || undefined}
      data-scrolls
    >
      {templates.map((template) => (
        <div key={template.id} className={styles.cell}>
          <button
            aria-pressed={template.id === chosenId}
            onClick={() => {
              haptics.light();
              onChoose(template);
            }}
          >
            <AppImage className={styles.cover} source={coverOf?.(template) ?? template.moreStyleImage ?? ''} />
            <span>{template.name}</span>
          </button>
          {badge?.(template)}
        </div>
      ))}
    </div>
  );
}

/** The page may have been opened for one of the looks. */
function useChoiceToBegin(
  session: EditorSession,
  templates: readonly DrawModel[],
  onChoose: TemplateStripProps['onChoose'],
): void {
  const choose = useEffectEvent(onChoose);
  useEffect(() => {
    const wanted = templates.find(({ id }) => id === session.wanted);
    session.wanted = undefined;
    if (wanted) choose(wanted);
  }, [session, templates]);
}
