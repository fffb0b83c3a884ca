import { TemplateId, videoContentType } from '../../data/codes';
import { fixedTexts } from '../../l10n/fixed-texts';
import { imagePathArg, promptArg, resultSourceArg } from '../../navigation/page-args';
import { appRouter, textToVideoRoute } from '../../navigation/routes';
import { track } from '../../tracking/events';
import { showToast } from '../../ui/toasts';
import type { Target } from './target';

export const textToVideo: Target = {
  isFor: ({ id }) => id === TemplateId.textToVideo,
  open(template, args) {
    if (template.type !== videoContentType) {
      showToast(fixedTexts.wrongTemplateType);
      return;
    }
    const params = { model_id: template.id };
    track('AInewuser_video_choosetype', params);
    track('AIDAUuser_video_choosemodel', params);
    track('video_choosetype', params);
    track('AInewuser_video_start', params);
    track('video_start', params);
    const source = args.get(resultSourceArg) ?? 'home';
    const [prompt, picture] = [args.get(promptArg), args.get(imagePathArg)];
    void appRouter.push(textToVideoRoute, {}, { template, source, prompt, picture });
  },
};
