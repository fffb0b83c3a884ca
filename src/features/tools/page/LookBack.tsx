import { useState } from 'react';
import { haptics } from '../../../platform/haptics';
import { CompareButton, pictureTouches } from '../../creation';
import type { EditorSession } from '../engine/session';
import styles from './LookBack.module.css';

/** Lets the user hold the photo, or the button for that, to see what it was before. */
export function useLookBack({ before }: EditorSession) {
  const [isHeld, setHeld] = useState(false);
  const hold = () => {
    if (before.peek() === undefined) return false;
    haptics.light();
    setHeld(true);
    return true;
  };
  const letGo = () => {
    haptics.light();
    setHeld(false);
  };
  const [touches] = useState(() => pictureTouches({ onTap: () => undefined, onHold: hold, onLetGo: letGo }));
  return { isHeld, hold, letGo, touches };
}

export const LookBackButton = ({ isHeld, hold, letGo }: Omit<ReturnType<typeof useLookBack>, 'touches'>) => (
  <div className={styles.compare}>
    <CompareButton onHold={hold} onLetGo={() => isHeld && letGo()} />
  </div>
);
