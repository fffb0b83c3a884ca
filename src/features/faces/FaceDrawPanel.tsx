import { useState } from 'react';
import { acceptTap } from '../../common/tap';
import type { Path } from '../../platform/files';
import { AdSign } from '../../services/ads/AdSign';
import { GenerateBar } from '../creation';
import styles from './FaceDrawPanel.module.css';
import { FaceSection } from './FaceSection';
import { FaceList } from './face-list';

interface FaceDrawPanelProps {
  onFaceChosen(path: Path): void;
}

/** Lets the user choose a stored face and draw with it. */
export function FaceDrawPanel({ onFaceChosen }: FaceDrawPanelProps) {
  const [list] = useState(() => new FaceList());

  async function draw(): Promise<void> {
    const face = acceptTap() && (await list.take());
    if (face) onFaceChosen(face);
  }

  return (
    <div className={styles.panel}>
      <FaceSection list={list} drawnFrom="ai_photo" />
      <GenerateBar icon={<AdSign />} veiled={false} onTap={draw} />
    </div>
  );
}
