import { effect } from '../../../common/signals';
import { texts } from '../../../l10n/texts';
import { useClose } from '../../../navigation/NavigatorView';
import { modelIdArg } from '../../../navigation/page-args';
import { appRouter } from '../../../navigation/routes';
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

/** Asks when results would be lost; only true lets them go. */
export const mayLose = async (session: EditorSession): Promise<boolean> =>
  !session.hasUnsaved || (await showExitMenu()) === true;

/** Gives what leaves the page with the tools. */
export function useLeaving(session: EditorSession): () => Promise<void> {
  const close = useClose();
  return async () => {
    const { step, steps, hasUnsaved } = session;
    if (!(await mayLose(session))) return;
    const modelId = steps.peek().length > 1 ? step.picture?.job.order.choice.template.id : session.args.get(modelIdArg);
    // What is thrown away has led to nothing.
    if (!hasUnsaved) trackLeaving(modelId);
    close();
  };
}
