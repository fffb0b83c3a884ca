import { useValue } from '../../../common/signals';
import type { DrawModel } from '../../../data/draw-model';
import type { EditorSession } from '../engine/session';
import type { Tool } from '../engine/tool';
import { choiceOf } from '../engine/tool-job';
import type { OptionList } from './option-list';
import { PanelFrame } from './PanelFrame';
import { TemplateStrip } from './TemplateStrip';

interface TemplatePanelProps {
  session: EditorSession;
  tool: Tool;
  title: string;
  looks: OptionList<DrawModel>;
}

/** For a tool with nothing to choose but a look. */
export function TemplatePanel({ session, tool, title, looks }: TemplatePanelProps) {
  const chosen = choiceOf(useValue(session.jobs.current), tool);
  return (
    <PanelFrame session={session} title={title} height={183}>
      <TemplateStrip
        session={session}
        list={looks}
        chosenId={chosen?.template.id}
        onChoose={(template) => session.choose(tool, { template })}
      />
    </PanelFrame>
  );
}
