import { useEffect } from 'react';
import { labTemplate as template } from '../../data/lab-template';
import { usualDrawValues } from '../../data/photo-draw';
import { useTexts } from '../../l10n/texts';
import { appRouter, resultRoute } from '../../navigation/routes';
import { track } from '../../tracking/events';
import { BackAppBar } from '../../ui/BackAppBar';
import styles from './DiyLabPage.module.css';
import { LabPanel } from './LabPanel';
import type { LabChoice } from './lab-lists';

/** Draws one of the user's faces in a style and a theme that they put together. */
export function DiyLabPage() {
  const texts = useTexts();
  useEffect(() => {
    track('NU_diylab_start');
    track('AIDAUuser_Diylab_creat');
  }, []);

  return (
    <main className={styles.page}>
      <BackAppBar title={texts.diyLab} />
      <LabPanel onDraw={startDiyDraw} />
    </main>
  );
}

function startDiyDraw(choice: LabChoice): void {
  const params = { model_id: template.id };
  track('draw_upload', params);
  track('AInewuser_start', params);
  track('AInewuser_uploadsuccess', params);
  track('AIDAUuser_uploadsuccess', params);
  track('AInewuser_drawclick', params);
  track('AIDAUuser_drawclick', params);
  track('AIDAUuser_Diylab_drawclick');
  const values = { ...usualDrawValues, ...choice, template, size: { width: 768, height: 1024 } };
  void appRouter.push(resultRoute, {}, { values, origin: { source: 'diylab' }, drawnFrom: 'diylab_tab' });
}
