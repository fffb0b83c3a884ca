import { type ReactNode, useEffect, useEffectEvent } from 'react';
import type { DrawModel } from '../../../data/draw-model';
import type { EditorSession } from '../engine/session';
import { OptionCard, OptionStrip } from './OptionStrip';
import { Options } from './Options';
import type { OptionList } from './option-list';

interface TemplateStripProps {
  session: EditorSession;
  list: OptionList<DrawModel>;
  /** Of the template whose picture is seen. */
  chosenId: number | undefined;
  onChoose(template: DrawModel): void;
  /** False while the look that the page was opened for has to wait. */
  mayBegin?: boolean;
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
  mayBegin = true,
  ratio = 1,
  coverOf,
  badge,
}: TemplateStripProps & { templates: readonly DrawModel[] }) {
  useChoiceToBegin(session, templates, mayBegin, onChoose);
  return (
    <OptionStrip session={session} chosen={chosenId}>
      {templates.map((template) => (
        <OptionCard
          key={template.id}
          name={template.name}
          picture={coverOf?.(template) ?? template.moreStyleImage ?? ''}
          isChosen={template.id === chosenId}
          onTap={() => onChoose(template)}
          ratio={ratio}
        >
          {badge?.(template)}
        </OptionCard>
      ))}
    </OptionStrip>
  );
}

/** The page may have been opened for one of the looks. */
function useChoiceToBegin(
  session: EditorSession,
  templates: readonly DrawModel[],
  mayBegin: boolean,
  onChoose: TemplateStripProps['onChoose'],
): void {
  const choose = useEffectEvent(onChoose);
  useEffect(() => {
    if (!mayBegin) return;
    const wanted = templates.find(({ id }) => id === session.wanted);
    session.wanted = undefined;
    if (wanted) choose(wanted);
  }, [session, templates, mayBegin]);
}
