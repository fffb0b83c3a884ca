import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import type { EditorSession } from '../engine/session';
import { choiceOf } from '../engine/tool-job';
import { PanelFrame } from '../panels/PanelFrame';
import { TemplateStrip } from '../panels/TemplateStrip';
import { hair, hairStyles } from './hair';

export function HairPanel({ session }: { session: EditorSession }) {
  const texts = useTexts();
  const chosen = choiceOf(useValue(session.jobs.current), hair);
  return (
    <PanelFrame session={session} title={texts.aiHair} height={183}>
      <TemplateStrip
        session={session}
        list={hairStyles}
        chosenId={chosen?.template.id}
        onChoose={(template) => session.choose(hair, { template })}
      />
    </PanelFrame>
  );
}
