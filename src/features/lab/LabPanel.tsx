import { useEffect, useState } from 'react';
import { loadedValue } from '../../common/load-state';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { useTexts } from '../../l10n/texts';
import { LoadFailView } from '../../ui/LoadFailView';
import { GenerateBar } from '../creation';
import { FaceList, FaceSection } from '../faces';
import { ChoiceRow, WaitingRow } from './ChoiceRow';
import styles from './LabPanel.module.css';
import { type LabChoice, LabLists } from './lab-lists';

interface LabPanelProps {
  /** What a picture was drawn with, where the panel asks for another one. It is chosen at first. */
  before?: Partial<LabChoice>;
  onDraw(choice: LabChoice): void;
}

/** Lets the user put together a face, a style and a theme. */
export function LabPanel({ before, onDraw }: LabPanelProps) {
  const texts = useTexts();
  const [faces] = useState(() => new FaceList(before?.photo));
  const [lists] = useState(() => new LabLists(before));
  const content = useValue(lists.content);
  const config = loadedValue(content);
  const [style, theme] = [useValue(lists.style), useValue(lists.theme)];
  useEffect(() => void lists.load(), [lists]);

  async function draw(): Promise<void> {
    if (!style || !theme || !acceptTap()) return;
    const photo = await faces.take();
    if (photo) onDraw({ photo, styleId: style.id, themeId: theme.id });
  }

  return (
    <div className={styles.panel}>
      <div className={styles.choices} data-scrolls>
        <FaceSection list={faces} drawnFrom="diylab_tab" canEdit={!before} />
        {content.kind === 'failed' && (
          <button className={styles.failed} onClick={() => void lists.load()}>
            <LoadFailView message={texts.failedToLoad} detail={texts.tapToReload} />
          </button>
        )}
        {content.kind === 'loading' && (
          <>
            <WaitingRow title={texts.style} />
            <WaitingRow title={texts.roleplay} />
          </>
        )}
        {config && (
          <>
            <ChoiceRow title={texts.style} choices={config.styles} chosen={lists.style} />
            <ChoiceRow title={texts.roleplay} choices={config.themes} chosen={lists.theme} />
          </>
        )}
      </div>
      <GenerateBar label={texts.draw} veiled={!style || !theme} onTap={draw} />
    </div>
  );
}
