import type { CSSProperties } from 'react';
import { useValue } from '../../common/signals';
import { useMayLeave, usePageState } from '../../navigation/NavigatorView';
import type { PageProps } from '../../navigation/route';
import type { toolsRoute } from '../../navigation/routes';
import { askToGiveUp } from './page/leave';
import { PhotoStage } from './page/PhotoStage';
import { TopBar } from './page/TopBar';
import { Workbench } from './page/Workbench';
import { openSession } from './services';
import styles from './ToolsPage.module.css';
import { toolRowOf } from './table';
import { TouchUpButton } from './touch-up/TouchUpButton';
import { TouchUpView } from './touch-up/TouchUpView';
import { touchUpOf } from './touch-up/touch-up';

/** A photo, and the tools that change it. */
export function ToolsPage({ query, extra }: PageProps<typeof toolsRoute>) {
  const session = usePageState(() => openSession(toolRowOf(query['tool-type'])?.tool, extra));
  const tool = useValue(session.tool);
  const covered = useValue(session.covered);
  const { Panel = Workbench, Stage = PhotoStage, Above } = toolRowOf(tool?.name) ?? {};
  const touchUp = touchUpOf(session);
  const isTouchedUp = useValue(touchUp.open) !== undefined;
  // The system's back closes what lies above the page, never the page.
  useMayLeave(async () => {
    if (session.jobs.isBusy.peek()) await askToGiveUp(session);
    else touchUp.end();
    return false;
  });
  return (
    <main className={styles.page} style={{ '--covered': `${covered}px` } as CSSProperties}>
      <div className={styles.covered} inert={isTouchedUp}>
        <div className={styles.stage}>
          <Stage session={session} />
          {Above && <Above key={tool?.name} session={session} />}
          <TopBar session={session} />
          {tool?.hasTouchUp && <TouchUpButton session={session} />}
        </div>
        <Panel key={tool?.name} session={session} />
      </div>
      {tool?.hasTouchUp && <TouchUpView session={session} />}
    </main>
  );
}
