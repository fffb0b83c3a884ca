import { appLogWarning } from '../../common/logger';
import { uniqueTime } from '../../common/unique-time';
import { TemplateId } from '../../data/codes';
import { texts } from '../../l10n/texts';
import { downloadManager } from '../../media/downloads/download-manager';
import { readBrought, readPictureSize } from '../../media/downloads/read-brought';
import type { PickedPhoto } from '../../media/picker/picked-photo';
import { saveDrawnPicture } from '../../media/saving';
import type { ToolsExtra } from '../../navigation/routes';
import { reportSavedImages } from '../../net/api/drawing';
import { ServerException } from '../../net/errors';
import { files, type Path } from '../../platform/files';
import { trackToolSave } from '../../tracking/job-events';
import { showIconToast, showToast } from '../../ui/toasts';
import { homeCatalog } from '../catalog';
import {
  asksForPhoto,
  type DrawFailureNotice,
  drawFailureNotice,
  drawServices,
  isOffline,
  showDrawFailure,
} from '../jobs';
import { folderOf } from './editor-files';
import { InputLost } from './engine/input-lost';
import { cutPart, layPart } from './engine/photo-part';
import { EditorSession, type SessionServices } from './engine/session';
import type { Tool } from './engine/tool';
import type { ToolJob, ToolPicture } from './engine/tool-job';
import { pickAnotherPhoto } from './pick-photo';
import { prepareFor } from './prepare-for';
import { aboutJob, trackFirstSuccess, trackJob, trackJobBegin, trackOpening, trackReturn } from './track';

/** Opens a photo with a tool, or on the workbench. */
export function openSession(tool: Tool | undefined, { photo, template, args }: ToolsExtra): EditorSession {
  const folder = folderOf(photo.path);
  const newPath = (name: string): Path => `${folder}/${name}_${uniqueTime()}.jpg`;
  /** What still needs the folder. */
  const writing = new Set<Promise<unknown>>();
  let hasSucceeded = false;

  function written<T>(work: Promise<T>): Promise<T> {
    writing.add(work);
    void work.catch(() => undefined).then(() => writing.delete(work));
    return work;
  }

  /** Runs with the file of a photo, which may have gone. */
  async function reading<T>(photo: Path, use: () => Promise<T>): Promise<T> {
    try {
      return await use();
    } catch (failure) {
      throw (await files.exists(photo)) ? failure : new InputLost(texts.value.imageNotFound, failure);
    }
  }

  async function removeFolder(): Promise<void> {
    await Promise.allSettled(writing);
    await files
      .remove(folder, { recursive: true })
      .catch((error) => appLogWarning('The files of an editor stay until the next start', error));
  }

  const services: SessionServices = {
    draws: {
      ...drawServices,
      upload: (path, signal) => reading(path, () => drawServices.upload(path, signal)),
    },
    cut(photo, part) {
      const cut = () =>
        cutPart(photo, part, newPath('part')).catch((failure) => {
          throw new InputLost(texts.value.errorTitle, failure);
        });
      return written(reading(photo, cut));
    },

    async fetch(url, photo, part, signal) {
      const picture = await downloadManager.download(url, 'image', folder, { signal });
      if (!part) return { path: picture, ...(await readPictureSize(picture)) };
      signal.throwIfAborted();
      const path = newPath('comp');
      return { path, ...(await readBrought(picture, () => written(layPart(picture, photo.path, part, path)))) };
    },

    begin: (job) => trackJobBegin(job, args),
    hear(news, job) {
      trackJob(news, job, args);
      if (news.kind !== 'done' || hasSucceeded) return;
      hasSucceeded = true;
      trackFirstSuccess(args);
    },
    tellFailure: (error, job) => void tellFailure(error, job, session),
    tellBusy: () => showIconToast(texts.value.appGenerating),
    trackReturn: (tool, isApplied) => trackReturn(tool, isApplied, args),
    prepare: (tool, photo) => prepareFor(tool, photo, session, written),
    save: (photo, picture) => written(save(photo, picture, session)),
    close: () => void removeFolder(),
  };
  const isToolItself = Object.values<number>(TemplateId).includes(template.id);
  const wanted = isToolItself ? undefined : template.id;
  const session = new EditorSession({ photo, tool, args, folder, wanted }, services);
  trackOpening(tool, args);
  return session;
}

/** Where the backend has answered, the network is not at fault. */
function noticeOf(error: unknown): DrawFailureNotice {
  const notice = drawFailureNotice(error);
  const hasAnswered = error instanceof ServerException && !isOffline(error);
  return hasAnswered && notice.kind === 'sheet' ? { kind: 'sheet', sheet: 'service_exception' } : notice;
}

async function tellFailure(error: unknown, job: ToolJob, session: EditorSession): Promise<void> {
  const { jobs, signal } = session;
  const notice = noticeOf(error);
  if (error instanceof InputLost) showToast(error.message);
  const isRefused = notice.kind === 'refused';
  if (isRefused) jobs.forget(job, true);
  const goesOn = !(error instanceof InputLost) && (await showDrawFailure(notice));
  if (signal.aborted || jobs.current.peek() !== job) return;
  // What was painted can be changed. An option that doesn't suit the photo asks for another one.
  if (!goesOn || (isRefused && job.order.tool.isPrepared)) jobs.forget(job);
  else if (asksForPhoto(notice)) await pickAnotherPhoto(session);
  else jobs.again(job);
}

async function save(photo: PickedPhoto, picture: ToolPicture, { tool, args }: EditorSession): Promise<boolean> {
  const { job, place } = picture;
  const { template } = job.order.choice;
  // The user may close the tool meanwhile.
  const about = { ...aboutJob(job, args), tool: tool.peek()?.name ?? 'workbench' };
  if (!(await saveDrawnPicture(photo.path, homeCatalog.templateById(template.id) ?? template))) return false;
  trackToolSave(about);
  const { id } = job.draw.state.peek();
  if (id) {
    job.savedFlags = job.savedFlags.replace(/./g, (flag, index) => (index === place ? '1' : flag));
    reportSavedImages(id, job.savedFlags).catch((error) => appLogWarning('A saved picture was not reported', error));
  }
  return true;
}
