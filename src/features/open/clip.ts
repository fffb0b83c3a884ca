import { TemplateId, videoContentType } from '../../data/codes';
import { fixedTexts } from '../../l10n/fixed-texts';
import { imagePathArg, promptArg, resultSourceArg, returnsArg } from '../../navigation/page-args';
import {
  appRouter,
  type CreatePageExtra,
  customImageToVideoRoute,
  hugClipCreateRoute,
  textToVideoRoute,
  videoCreateRoute,
} from '../../navigation/routes';
import { track } from '../../tracking/events';
import { showToast } from '../../ui/toasts';
import type { Target } from './target';

/** Everything that becomes a clip: a sentence, photos, or another clip. */
export const clip: Target = {
  isFor: ({ id, type }) => type === videoContentType || id === TemplateId.textToVideo || id === TemplateId.livePhoto,
  async open(template, args) {
    if (template.type !== videoContentType) {
      showToast(fixedTexts.wrongTemplateType);
      return;
    }
    const isForCaller = args.get(returnsArg) ?? false;
    const params = { model_id: template.id };
    if (!isForCaller) {
      track('AInewuser_video_choosetype', params);
      track('AIDAUuser_video_choosemodel', params);
      track('video_choosetype', params);
    }
    track('AInewuser_video_start', params);
    track('video_start', params);

    const [source, file] = [args.get(resultSourceArg) ?? 'home', args.get(imagePathArg)];
    const extra: CreatePageExtra = { template, source, ...(isForCaller && { isForCaller }) };
    if (template.id === TemplateId.textToVideo) {
      void appRouter.push(textToVideoRoute, {}, { ...extra, prompt: args.get(promptArg), picture: file });
    } else if ([1, 2, 3].includes(template.inputElement)) {
      const route = template.supportCustom ? customImageToVideoRoute : hugClipCreateRoute;
      const isTaken = await appRouter.push(route, {}, { ...extra, picture: file });
      // Only a picture that was just drawn has a page that waits for its clip.
      if (isForCaller && isTaken) track('NU_filter_Live_success');
    } else await openWithVideo(extra, file);
  },
};

/** A clip is drawn anew only when it is good for that. */
async function openWithVideo(extra: CreatePageExtra, file: string | undefined): Promise<void> {
  const page = appRouter.top;
  const { pickAndCheckVideo } = await import('../../media/videos/pick');
  const video = await pickAndCheckVideo(file);
  if (!video || !appRouter.layers.peek().some((layer) => layer === page)) return;
  track('AInewuser_video_uploadsuccess');
  track('video_uploadsuccess');
  void appRouter.push(videoCreateRoute, {}, { ...extra, video });
}
