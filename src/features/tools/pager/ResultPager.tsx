import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { computed, useValue } from '../../../common/signals';
import { type PhotoPage, PhotoPages } from '../../../editor/viewers/PhotoPages';
import { PhotoPager } from '../../../editor/viewers/photo-pager';
import { PictureBefore } from '../../creation';
import type { EditorSession } from '../engine/session';
import { LookBackButton, useLookBack } from '../page/LookBack';
import { PictureCover } from '../page/PictureCover';
import type { ToolViewProps } from '../table';
import { CreateMore } from './CreateMore';
import { PictureStrip } from './PictureStrip';
import styles from './ResultPager.module.css';

/** All pictures of the current choice, side by side above the photo, and a way to more of them. */
export function ResultPager({ session }: ToolViewProps) {
  const job = useValue(session.jobs.current);
  return (
    <div className={styles.pager} data-gone={!job || undefined}>
      {job && <Pages key={job.key} session={session} />}
    </div>
  );
}

function Pages({ session }: ToolViewProps) {
  const pager = session.keep('pager', () => new PhotoPager());
  const [source] = useState(() => computed(() => pagesOf(session)));
  const pages = useValue(source);
  const place = useValue(pager.page);
  const before = useValue(session.before);
  const look = useLookBack(session);
  const isNew = useRef(true);
  // Those of another choice begin with its first picture; a page that was covered stands where it stood.
  useLayoutEffect(() => {
    if (isNew.current) pager.turnTo(0, false);
    isNew.current = false;
  }, [pager]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: new pages may bring a picture to the same place
  useEffect(() => session.pick(picturesOf(session)[place] ?? 'none'), [session, place, pages.length]);
  return (
    <>
      <div className={styles.pages} {...look.touches}>
        <PhotoPages pager={pager} pages={pages} />
        {before && <PictureBefore viewer={pager.viewerOf(place)} source={before} isShown={look.isHeld} />}
      </div>
      <PictureStrip session={session} pager={pager} />
      {before && <LookBackButton {...look} />}
    </>
  );
}

const picturesOf = ({ jobs }: EditorSession) => jobs.alike.value.flatMap(({ pictures }) => pictures);

function pagesOf(session: EditorSession): readonly PhotoPage[] {
  const pages: PhotoPage[] = picturesOf(session).map((picture) => {
    const photo = picture.open.value;
    return {
      photo: (photo ?? picture.job.order.photo).path,
      part: picture.job.order.part?.rect,
      isStill: !photo,
      above: <PictureCover key={picture.job.id} picture={picture} session={session} />,
    };
  });
  return session.jobs.isBusy.value ? pages : [...pages, { isStill: true, above: <CreateMore session={session} /> }];
}
