import type { EditorSession } from '../engine/session';
import { pickPhotoFor } from '../pick-photo';
import { talkOf } from './chat-edit';

/** Lets the user show something beside the words. Gives false without a choice. */
export async function addPicture(session: EditorSession): Promise<boolean> {
  const photo = await pickPhotoFor(session);
  if (!photo) return false;
  const talk = talkOf(session);
  talk.write({ pictures: [...talk.value.peek().pictures, photo.path] });
  return true;
}
