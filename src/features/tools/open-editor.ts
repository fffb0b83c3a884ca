import { appRouter, type ResultToolType, type ToolsExtra, toolsRoute } from '../../navigation/routes';
import { newEditorFolder, takePhoto } from './editor-files';

/** Opens a photo with one of the tools. */
export async function openEditor(tool: ResultToolType, extra: ToolsExtra): Promise<void> {
  const photo = await takePhoto(extra.photo, newEditorFolder());
  if (!photo) return;
  await appRouter.push(toolsRoute, { 'origin-path': photo.path, 'tool-type': tool }, { ...extra, photo });
}
