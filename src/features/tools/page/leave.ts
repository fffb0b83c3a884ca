import { effect } from '../../../common/signals';
import { texts } from '../../../l10n/texts';
import { useClose, usePageState } from '../../../navigation/NavigatorView';
import { modelIdArg } from '../../../navigation/page-args';
import { appRouter } from '../../../navigation/routes';
import { appTab } from '../../../platform/app-tab';
import { showOptionsSheet } from '../../../ui/choices';
import type { EditorSession } from '../engine/session';
import { trackLeaving } from '../track';
import { showExitMenu } from './ExitMenu';

/** Asks whether to give up the job that runs. One that ends meanwhile needs no answer. */
export async function askToGiveUp({ jobs }: EditorSession): Promise<void> {
  const job = jobs.current.peek();
  const { creationInProgressNotice, discardCreation, stay } = texts.value;
  const answer = showOptionsSheet(creationInProgressNotice, [discardCreation, stay]);
  const question = appRouter.top;
  const stop = effect(() => {
    if (!jobs.isBusy.value) question?.close();
  });
  const isGivenUp = (await answer) === 0;
  stop();
  if (isGivenUp && jobs.current.peek() === job) jobs.cancel();
}

/** Gives what leaves the page with the tools. */
export function useLeaving(session: EditorSession): () => Promise<void> {
  const close = useClose();
  usePageState(() => appTab.askBeforeLeaving(() => session.jobs.isBusy.peek() || session.hasUnsaved));
  return async () => {
    const { step, steps, hasUnsaved } = session;
    if (hasUnsaved && (await showExitMenu()) !== true) return;
    const modelId = steps.peek().length > 1 ? step.picture?.job.order.choice.template.id : session.args.get(modelIdArg);
    // What is thrown away has led to nothing.
    if (!hasUnsaved) trackLeaving(modelId);
    close();
  };
}
