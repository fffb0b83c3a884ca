import type { DrawModel } from '../../data/draw-model';
import type { GalleryItem } from '../../data/gallery-item';
import { imagePathArg, PageArgs, promptArg } from '../../navigation/page-args';
import { files } from '../../platform/files';
import { openTemplate } from '../open';

/** Opens the page on which a work was made; that for sentences with all that the user had given for it. */
export const generateAgain = (item: GalleryItem, template: DrawModel): Promise<void> =>
  open(item, template, item.drawType === 'text2-video');

/** The same for a work of which nothing has come: the page has the photo or the clip again. Of two photos it has none. */
export const remake = (item: GalleryItem, template: DrawModel): Promise<void> =>
  open(item, template, item.extra?.isSingleImage !== false);

async function open(item: GalleryItem, template: DrawModel, withInput: boolean): Promise<void> {
  const args = new PageArgs().set(promptArg, item.extra?.positivePrompt);
  const { originPath } = item;
  if (withInput && originPath && (await files.exists(originPath))) args.set(imagePathArg, originPath);
  openTemplate(template, args);
}
