import { type CSSProperties, useEffect } from 'react';
import { usualDrawValues } from '../../../data/photo-draw';
import { appPrefs } from '../../../data/settings';
import type { PageProps } from '../../../navigation/route';
import { appRouter, type prepareDiyLabRoute, resultRoute } from '../../../navigation/routes';
import type { Path } from '../../../platform/files';
import { track } from '../../../tracking/events';
import { BackAppBar } from '../../../ui/BackAppBar';
import { FaceDrawPanel } from '../../faces';
import { CoverView, stillCoverOf } from '../../templates';
import styles from './PrepareDiyLabPage.module.css';

/** Lets the user choose a stored face for a template that is drawn from one. */
export function PrepareDiyLabPage({ extra }: PageProps<typeof prepareDiyLabRoute>) {
  const { template, origin } = extra;
  useEffect(() => void appPrefs.recentUsedType.set(2), []);

  function startAiPhotoFromTemplate(photo: Path): void {
    const values = {
      ...usualDrawValues,
      ...{ template, photo },
      size: { width: 768, height: 1024 },
      styleId: template.diyStyle ?? '',
      themeId: template.diyRole ?? '',
    };
    trackStart(template.id);
    void appRouter.push(resultRoute, {}, { values, origin, drawnFrom: 'ai_photo' });
  }

  return (
    <div className={styles.page}>
      <BackAppBar title={template.name} />
      <main className={styles.cover}>
        <div style={{ '--ratio': template.ratio } as CSSProperties}>
          <CoverView cover={stillCoverOf(template)} />
        </div>
      </main>
      <FaceDrawPanel onFaceChosen={startAiPhotoFromTemplate} />
    </div>
  );
}

function trackStart(model_id: number): void {
  track('NU_aiphoto_drawstart');
  track('draw_upload', { model_id });
  track('AInewuser_start', { model_id });
  track('AInewuser_uploadsuccess', { model_id });
  track('AIDAUuser_uploadsuccess', { model_id });
  track('AInewuser_drawclick', { model_id });
  track('AIDAUuser_drawclick', { model_id });
}
