import { files, type Path } from './files';
import { handOut, resultName } from './hand-out';
import { record } from './journal';

export type ShareApp = 'instagram' | 'facebook' | 'whatsapp' | 'tiktok';

/** How it ended. Where the system can't share, the user gets the file as a download, or the text to paste it. */
export type ShareResult = 'shared' | 'closed' | 'downloaded' | 'copied';

interface AppShare {
  file: Path;
  type: 'image' | 'video';
  hashtags?: readonly string[];
  message?: string;
  /** Where another app leads back to. */
  activity?: '.MainActivity';
}

/**
 * Hands results to other apps. A browser reaches none by its name: the call is noted, and the user chooses in the system's
 * sheet. That opens within some seconds after a touch only.
 */
interface Share {
  isInstalled(app: 'tiktok'): Promise<boolean>;
  toApp(app: ShareApp, share: AppShare): Promise<ShareResult>;
  /** Refuses what is no address. */
  linkToFacebook(url: string, hashtag: string): Promise<ShareResult>;
  sheet(share: { file?: Path; text: string }): Promise<ShareResult>;
  copyText(text: string): Promise<void>;
}

export const share: Share = {
  async isInstalled(app) {
    record('share', 'isInstalled', app);
    return false;
  },

  async toApp(app, about) {
    record('share', 'toApp', app, about);
    const { file, message, hashtags = [] } = about;
    return share.sheet({ file, text: message ?? hashtags.join(' ') });
  },

  async linkToFacebook(url, hashtag) {
    if (!URL.canParse(url)) throw new TypeError(`"${url}" is no address.`);
    record('share', 'linkToFacebook', url, hashtag);
    return share.sheet({ text: hashtag });
  },

  async sheet({ file: path, text }) {
    const file = path === undefined ? undefined : await openNamed(path);
    const data = { text, ...(file && { files: [file] }) };
    if (navigator.canShare?.(data)) return openSheet(data);
    if (file) handOut(file, file.name);
    else await share.copyText(text);
    return file ? 'downloaded' : 'copied';
  },

  copyText: (text) => navigator.clipboard.writeText(text),
};

async function openNamed(path: Path): Promise<File> {
  const file = await files.open(path);
  return new File([file], resultName(path), { type: file.type });
}

async function openSheet(data: ShareData): Promise<ShareResult> {
  try {
    await navigator.share(data);
    return 'shared';
  } catch (error) {
    if (error instanceof DOMException && error.name === 'AbortError') return 'closed';
    throw error;
  }
}
