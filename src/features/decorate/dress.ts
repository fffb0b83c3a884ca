import type { CanvasPicture } from '../../editor/core/picture';
import type { ImageEditor } from '../../editor/crop/image-editor';
import type { PackLayout } from '../../net/resource-packs';
import type { Path } from '../../platform/files';
import { type PackPiece, packLayout, placeOnFrame, placeOnPhoto } from './pack-layout';
import type { PackPictures } from './pack-pictures';

/** Takes everything off the photo that was put on it. */
export function undress(editor: ImageEditor): void {
  editor.editorClearStickers();
  editor.editorClearFrame();
  editor.changeEditorMode('normal');
}

/**
 * Puts a pack on the photo, in place of what was there. All of it changes at once, when the last picture is open; nothing
 * does when one of them is missing, or when the work was aborted meanwhile.
 */
export async function dress(
  editor: ImageEditor,
  { folder, content }: PackLayout,
  pictures: PackPictures,
  signal?: AbortSignal,
): Promise<void> {
  const { pieces, ...size } = packLayout.read(content);
  const frame = pieces.find(({ type }) => type === 'FRAME');
  const stickers = pieces.filter(({ type }) => type === 'STICKER');
  const used = frame ? [frame, ...stickers] : stickers;
  const opened = await openAll(used, folder, pictures);
  if (signal?.aborted) return closeAll(opened.values());

  undress(editor);
  if (frame) {
    await editor.editorSetupFrame(opened.get(frame) as CanvasPicture);
    editor.changeEditorMode('frame');
  }
  const shown = editor.editorShownRect();
  for (const piece of stickers) {
    const { rect, isPhoto, isLocked } = piece;
    const place = frame || !shown ? placeOnFrame(rect) : placeOnPhoto(rect, size, shown);
    const fit = isPhoto ? 'cover' : 'scale-down';
    const source = opened.get(piece) as CanvasPicture;
    await editor.editorAddSticker({ source, ...place, fit, isLocked }, { isOnFrame: true });
  }
}

async function openAll(pieces: readonly PackPiece[], folder: Path, pictures: PackPictures) {
  const opened = new Map<PackPiece, CanvasPicture>();
  const opening = pieces.map(async (piece) => {
    opened.set(piece, await pictures.open(piece, folder));
  });
  const failure = (await Promise.allSettled(opening)).find(({ status }) => status === 'rejected');
  if (!failure) return opened;
  closeAll(opened.values());
  throw (failure as PromiseRejectedResult).reason;
}

function closeAll(opened: Iterable<CanvasPicture>): void {
  for (const picture of opened) picture.close();
}
