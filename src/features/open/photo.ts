import { ModelType, photoContentType, TemplateId } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import { featureAreaOf } from '../../data/feature-area';
import type { PhotoOrigin } from '../../data/photo-draw';
import { appPrefs } from '../../data/settings';
import { entrySourceArg, groupIdArg, listIndexArg, type PageArgs, resultSourceArg } from '../../navigation/page-args';
import { appRouter, diyLabRoute, magicRoute, prepareDiyLabRoute, prepareRoute } from '../../navigation/routes';
import { track } from '../../tracking/events';
import { pickFor, trackUpload } from './picked';
import type { Target } from './target';
import { toolOf } from './tools';

const originOf = (args: PageArgs): PhotoOrigin => ({
  source: args.get(resultSourceArg) ?? 'home',
  entry: args.get(entrySourceArg),
  listIndex: args.get(listIndexArg),
  groupId: args.get(groupIdArg),
});

/** The lab has faces, styles and themes of its own. */
export const lab: Target = {
  isFor: ({ type, modelType }) => type === photoContentType && modelType === ModelType.diyLab,
  open(template) {
    track('draw_start', { model_id: template.id });
    void appRouter.push(diyLabRoute);
  },
};

/** A style that is drawn from a stored face asks for no photo. */
export const facePhoto: Target = {
  isFor: ({ type, modelType }) => type === photoContentType && modelType === ModelType.aiPhoto,
  open(template, args) {
    track('draw_start', { model_id: template.id });
    void appRouter.push(prepareDiyLabRoute, {}, { template, origin: originOf(args) });
  },
};

const styleTypes: readonly number[] = [ModelType.photo, ModelType.freeCrop, ModelType.couple, ModelType.minime];
/** They look like ordinary styles, but have pages of their own. */
const otherPages: readonly number[] = [TemplateId.magicBrush, TemplateId.livePhoto];

/** Paints over a part of a photo. */
export const magicBrush: Target = {
  isFor: ({ type, id }) => type === photoContentType && id === TemplateId.magicBrush,
  open: openStyle,
};

/** A style for the user's photos. */
export const photoStyle: Target = {
  isFor: (template) =>
    template.type === photoContentType &&
    styleTypes.includes(template.modelType) &&
    !otherPages.includes(template.id) &&
    !toolOf(template),
  open: openStyle,
};

async function openStyle(template: DrawModel, args: PageArgs): Promise<void> {
  const params = { model_id: template.id };
  track('draw_start', params);
  const isPainted = magicBrush.isFor(template);
  if (isPainted) track('NU_MagicBrush_start');
  track('AInewuser_start', params);
  void appPrefs.recentUsedType.set(1);
  const isCouple = template.modelType === ModelType.couple;
  const photos = isCouple ? [] : await pickFor(template);
  if (!photos) return;
  trackUpload(template, args, true);
  track('NU_preset_Uploadsuccess', { position: featureAreaOf(template) });
  if (template.id === TemplateId.restoration) track('NU_RE_uploadpic');
  const paths = photos.map(({ path }) => path);
  const origin = originOf(args);
  if (isPainted) void appRouter.push(magicRoute, {}, { template, photo: paths[0] ?? '', origin });
  else void appRouter.push(prepareRoute, {}, { template, photos: paths, origin });
}
