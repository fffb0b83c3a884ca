import { uniqueTime } from '../../common/unique-time';
import { temporaryDirectory } from '../../data/directories';
import { texts } from '../../l10n/texts';
import { FileCache } from '../../media/downloads/file-cache';
import { selectMainBoxes } from '../../media/faces/boxes';
import { detectFacesShared } from '../../media/faces/detect';
import { addWatermarkCopy } from '../../media/watermark';
import type { ResourcePack, Sticker } from '../../net/api/answers';
import { fetchEditorTemplatePacks, fetchStickers } from '../../net/api/lists';
import { type PackLayout, resourcePacks } from '../../net/resource-packs';
import { files, type Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import type { Rect } from '../../platform/window';
import { showToast } from '../../ui/toasts';

/** What decorating needs from the rest of the app. */
export interface DecorateServices {
  packs(): Promise<readonly ResourcePack[]>;
  stickers(): Promise<readonly Sticker[]>;
  /** Of a pack that came with the app. */
  builtIn(code: string): PackLayout | undefined;
  load(pack: ResourcePack): Promise<PackLayout | undefined>;
  loadSticker(address: string): Promise<Path>;
  /** The largest face in a photo, in its pixels; nothing also when that can't be told. */
  findFace(photo: Path): Promise<Rect | undefined>;
  /** With the marks that pictures of the template have. */
  write(picture: ImageBitmap, modelId: number): Promise<Path>;
  /** Something that the user has chosen can't be had. */
  tellMissing(): void;
}

const stickerCache = new FileCache('cached_image_data_sticker', 'image');

export const decorateServices: DecorateServices = {
  packs: fetchEditorTemplatePacks,
  stickers: fetchStickers,
  builtIn: (code) => resourcePacks.builtIn.get(code),
  load: (pack) => resourcePacks.load(pack),
  loadSticker: (address) => stickerCache.get(address),
  async findFace(photo) {
    const picture = await pictures.decode(photo);
    try {
      return selectMainBoxes((await detectFacesShared(picture)) ?? [], picture)[0];
    } finally {
      picture.close();
    }
  },
  async write(picture, modelId) {
    const path = `${temporaryDirectory()}/edit_${uniqueTime()}.jpg`;
    if (!(await pictures.writeJpeg(picture, path, 90))) throw new Error(`There is no place for ${path}`);
    let marked: Path | undefined;
    try {
      marked = await addWatermarkCopy(path, modelId);
      return marked;
    } finally {
      if (marked !== path) await files.remove(path);
    }
  },
  tellMissing: () => showToast(texts.value.networkErrorTryAgain),
};
