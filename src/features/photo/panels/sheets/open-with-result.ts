import { imagePathArg, PageArgs, resultSourceArg } from '../../../../navigation/page-args';
import { homeCatalog } from '../../../catalog';
import { openTemplate } from '../../../open';
import type { ResultPageState } from '../../result/page-state';

/** Closes the sheet and goes on to another template with the picture in front. Gives false when there is none such. */
export function openWithResult(
  { sheet, results, extra }: ResultPageState,
  templateId: number,
  args = new PageArgs(),
): boolean {
  const file = results.selected.peek()?.file.peek();
  const template = homeCatalog.templateById(templateId);
  sheet.value = undefined;
  if (file?.kind !== 'ready' || !template) return false;
  openTemplate(template, args.set(imagePathArg, file.file.path).set(resultSourceArg, extra.origin.source));
  return true;
}
