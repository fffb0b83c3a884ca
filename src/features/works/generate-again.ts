import type { DrawModel } from '../../data/draw-model';
import type { GalleryItem } from '../../data/gallery-item';
import { imagePathArg, PageArgs, promptArg } from '../../navigation/page-args';
import { files } from '../../platform/files';
import { openTemplate } from '../open';

/** Opens the page on which a work was made, with all that the user had given for it. */
export async function generateAgain(item: GalleryItem, template: DrawModel): Promise<void> {
  const args = new PageArgs();
  if (item.drawType === 'text2-video') {
    args.set(promptArg, item.extra?.positivePrompt);
    if (item.originPath && (await files.exists(item.originPath))) args.set(imagePathArg, item.originPath);
  }
  openTemplate(template, args);
}
