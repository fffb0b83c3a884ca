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

/** A photo, and the tools that change it. */
export function ToolsPage({ query, extra }: PageProps<typeof toolsRoute>) {
  const session = usePageState(() => openSession(toolRowOf(query['tool-type'])?.open?.tool, extra));
  const tool = useValue(session.tool);
  const { Panel = Workbench, Above } = toolRowOf(tool?.name)?.open ?? {};
  // The system's back closes what lies above the page, never the page.
  useMayLeave(async () => {
    if (session.jobs.isBusy.peek()) await askToGiveUp(session);
    return false;
  });
  return (
    <main className={styles.page}>
      <div className={styles.stage}>
        <PhotoStage session={session} />
        {Above && <Above key={tool?.name} session={session} />}
        <TopBar session={session} />
      </div>
      <Panel key={tool?.name} session={session} />
    </main>
  );
}
