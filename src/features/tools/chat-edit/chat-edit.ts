import { type Signal, signal } from '../../../common/signals';
import { TemplateId } from '../../../data/codes';
import { makeDrawModel } from '../../../data/draw-model';
import { promptArg } from '../../../navigation/page-args';
import { postChatEdit } from '../../../net/api/drawing';
import type { Path } from '../../../platform/files';
import type { Size } from '../../../platform/window';
import { track } from '../../../tracking/events';
import { Draft } from '../engine/draft';
import { usualSize } from '../engine/photo-needs';
import type { EditorSession } from '../engine/session';
import type { Tool } from '../engine/tool';
import type { WordsChoice } from '../send-words';
import { trackDrawStart } from '../track';

interface Wish extends WordsChoice {
  /** Shown beside the photo, for things that words don't say. */
  pictures: readonly Path[];
}

export const mostPictures = 3;
/** Of the bar below the photo. */
export const panelHeight = 155;

const template = makeDrawModel({ id: TemplateId.chatEdit, name: 'Chat Edit' });
const nothing: Wish = { template, prompt: '', pictures: [] };

/** The first picture may be as large as the model can draw; those after it keep its size. */
function enlarged({ width, height }: Size): Size {
  const longest = Math.max(width, height);
  return { width: (width * 4096) / longest, height: (height * 4096) / longest };
}

/** Changes the photo as the user says, and goes on from there. */
export const chatEdit: Tool<Wish> = {
  name: 'chat-edit',
  photo: usualSize,
  chain: { source: 'shown', comparedWith: 'source', firstSize: enlarged },
  files: ({ pictures }) => Object.fromEntries(pictures.map((path, place) => [`picture ${place}`, path])),
  request: ({ prompt, pictures }, { photo = '', ...keys }, signal, { width, height }) => {
    const others = pictures.map((_, place) => keys[`picture ${place}`] ?? '');
    return postChatEdit({ modelId: template.id, imageKeys: [photo, ...others], width, height, prompt }, signal);
  },
  rules: 'chatEdit',
  pictures: 1,
  uploaded: ['NU_chat_uploadpic'],
  trackChoice: () => track('NU_chat_drawclick', { chat_mode: 1 }),
  trackStart: trackDrawStart,
};

/** What the user writes, and whether the sheet for it is open. */
class Talk extends Draft<Wish> {
  readonly isOpen: Signal<boolean> = signal(false);
}

export const talkOf = (session: EditorSession): Talk =>
  session.keep('talk', () => {
    const { args, handedOn, jobs } = session;
    const prompt = args.get(promptArg);
    const first = (handedOn as Wish | undefined) ?? (prompt ? { ...nothing, prompt } : undefined);
    return new Talk(jobs, nothing, first);
  });

export const isEmpty = ({ prompt, pictures }: Wish): boolean => !prompt.trim() && !pictures.length;
