import { EntrySource } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import type { PickedPhoto } from '../../media/picker/picked-photo';
import { entrySourceArg, listIndexArg, type PageArgs } from '../../navigation/page-args';
import { appRouter } from '../../navigation/routes';
import { track } from '../../tracking/events';

/** Asks for what the template needs. Nothing comes back when the user gives none, or has left the page meanwhile. */
export async function pickFor(template: DrawModel): Promise<readonly PickedPhoto[] | undefined> {
  const page = appRouter.top;
  const { pickPhotoWithSamples } = await import('../../media/picker/pick-photo');
  const photos = await pickPhotoWithSamples({ template });
  return photos?.length && appRouter.layers.peek().some((layer) => layer === page) ? photos : undefined;
}

/** The user has given the photos that a template needs. */
export function trackUpload({ id }: DrawModel, args: PageArgs, isFilter: boolean): void {
  const params = { model_id: id };
  track('draw_upload', params);
  if (isFilter) track('NU_filter_uploadpic');
  track('AInewuser_uploadsuccess', params);
  track('AIDAUuser_uploadsuccess', params);
  const index = args.get(listIndexArg);
  if (index !== undefined) {
    track('AInewuser_screen_uploadsuccess', { index, ...params });
    track('AIDAUuser_screen_uploadsuccess', { index, ...params });
  }
  if (args.get(entrySourceArg) === EntrySource.newUserSheet) track('AInewuser_bottompopup_uploadsuccess', params);
}
