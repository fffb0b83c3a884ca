import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import type { DrawModel } from '../../../data/draw-model';
import { useTexts } from '../../../l10n/texts';
import type { Path } from '../../../platform/files';
import { haptics } from '../../../platform/haptics';
import type { EditorSession } from '../engine/session';
import { choiceOf } from '../engine/tool-job';
import { PanelFrame } from '../panels/PanelFrame';
import { TemplateStrip } from '../panels/TemplateStrip';
import { pickPhotoFor } from '../pick-photo';
import { trackOwn } from '../track';
import styles from './DressUpPanel.module.css';
import { dressUp, garments, ownGarment } from './dress-up';

/** Ready garments, and first of all one of the user's own. */
export function DressUpPanel({ session }: { session: EditorSession }) {
  const texts = useTexts();
  const chosen = choiceOf(useValue(session.jobs.current), dressUp);
  const [own, setOwn] = useState<Path>();

  async function pickOwn(): Promise<void> {
    if (!session.isFree() || !acceptTap()) return;
    const photo = await pickPhotoFor(session);
    if (!photo) return;
    const events = ['NU_dressup_uploadcustom', 'AInewuser_dressup_uploadcustom', 'dressup_uploadcustom'] as const;
    trackOwn(events, 'dress-up', session.args);
    setOwn(photo.path);
    session.choose(dressUp, { template: ownGarment, garment: photo.path });
  }

  function choose(template: DrawModel): void {
    if (template !== ownGarment) session.choose(dressUp, { template });
    else if (own === undefined) void pickOwn();
    else session.choose(dressUp, { template, garment: own });
  }

  return (
    <PanelFrame session={session} title={texts.dressUp} height={183}>
      <TemplateStrip
        session={session}
        list={garments}
        chosenId={chosen?.template.id}
        onChoose={choose}
        ratio={3 / 4}
        coverOf={(template) => (template === ownGarment ? own : undefined)}
        badge={(template) =>
          template === ownGarment &&
          own !== undefined && (
            <button
              className={styles.change}
              aria-label={texts.changeImage}
              onClick={() => {
                haptics.light();
                void pickOwn();
              }}
            >
              <img src="/assets/images/ic_change_dress.png" alt="" />
            </button>
          )
        }
      />
    </PanelFrame>
  );
}
