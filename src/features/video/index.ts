import { track } from '../../tracking/events';
import { videoWorks } from '../works';
import { type TextToVideoInput, textToVideoOrder } from './order';

export { removeLostPictures } from './lost-pictures';
export type { TextToVideoInput } from './order';

/**
 * Starts a clip; its prompt has passed `checkPromptBlockedWords`. Gives true as soon as the backend has taken it, which the
 * page waits for. Otherwise the user has been told what went wrong.
 */
export async function submitTextToVideo(input: TextToVideoInput): Promise<boolean> {
  const params = { model_id: input.template.id };
  track('AInewuser_video_drawclick', params);
  track('video_drawclick', params);
  const isStarted = await videoWorks.start(textToVideoOrder(input));
  if (isStarted) track('NU_Sora2_drawstart');
  return isStarted;
}
