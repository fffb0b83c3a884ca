import { useEffect, useEffectEvent, useRef } from 'react';
import { systemClock } from '../../../common/clock';
import type { DrawModel } from '../../../data/draw-model';
import { appPrefs } from '../../../data/settings';
import { pickPhotoWithSamples } from '../../../media/picker/pick-photo';
import { usePageSignal } from '../../../navigation/NavigatorView';
import type { AnyRoute } from '../../../navigation/route';
import { appRouter, imageToVideoDoubleGuideRoute, imageToVideoSingleGuideRoute } from '../../../navigation/routes';
import type { Path } from '../../../platform/files';
import { track } from '../../../tracking/events';
import { isUserHelpPending } from '../../creation';

const guides = {
  one: { route: imageToVideoSingleGuideRoute, isPending: () => !appPrefs.imageToVideoGuideShown.get() },
  two: { route: imageToVideoDoubleGuideRoute, isPending: () => isUserHelpPending('hugCreateGuide') },
};

/** Lets the user choose a photo; before the first one, a guide says which are good. */
export function usePhotoPick(template: DrawModel, guide?: keyof typeof guides): () => Promise<Path | undefined> {
  const page = usePageSignal();
  const isUploaded = useRef(false);
  const isBusy = useRef(false);

  async function pick(): Promise<Path | undefined> {
    if (guide && guides[guide].isPending()) {
      await appRouter.push(guides[guide].route);
      await systemClock.sleep(300);
      if (page.aborted) return undefined;
    }
    const [photo] = (await pickPhotoWithSamples({ template, single: true })) ?? [];
    if (!photo || page.aborted) return undefined;
    if (!isUploaded.current) {
      track('AInewuser_video_uploadsuccess');
      track('video_uploadsuccess');
    }
    isUploaded.current = true;
    return photo.path;
  }

  return async () => {
    if (isBusy.current) return undefined;
    isBusy.current = true;
    return pick().finally(() => {
      isBusy.current = false;
    });
  };
}

/** Opens the picker once by itself when the user does nothing, and sees this panel with nothing before it. */
export function useFirstPick(route: AnyRoute, isWanted: boolean, pick: () => void): void {
  const isOver = useRef(false);
  const ask = useEffectEvent(() => {
    if (isOver.current || appRouter.currentRouteName !== route.path) return;
    isOver.current = true;
    pick();
  });
  useEffect(() => {
    if (isWanted) return systemClock.after(1000, () => ask());
    // Who takes a photo away again wants to see the place empty.
    isOver.current = true;
    return undefined;
  }, [isWanted]);
}
