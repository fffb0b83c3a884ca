import { useEffect, useState } from 'react';
import { appLogWarning } from '../../../common/logger';
import { useValue } from '../../../common/signals';
import { PhotoView } from '../../../editor/viewers/PhotoView';
import { faceChoice, PhotoViewer } from '../../../editor/viewers/photo-viewer';
import { type FaceSides, measureSides } from '../../../media/faces/sides';
import type { PickedPhoto } from '../../../media/picker/picked-photo';
import { startToolArg } from '../../../navigation/page-args';
import type { Rect } from '../../../platform/window';
import { track } from '../../../tracking/events';
import type { ToolViewProps } from '../table';
import styles from './FaceChoice.module.css';

/** Lets the user choose one of several faces, until something has been made of it. */
export function FaceChoice({ session }: ToolViewProps) {
  const photo = useValue(session.photo);
  const isOver = useValue(session.jobs.current) !== undefined;
  const isNeeded = photo.faces !== undefined && photo.faces.length > 1;
  return (
    isNeeded && (
      <div className={styles.choice} data-gone={isOver || undefined} inert={isOver}>
        <Faces session={session} photo={photo} />
      </div>
    )
  );
}

function Faces({ session, photo }: ToolViewProps & { photo: PickedPhoto }) {
  const viewer = session.keep('faces', () => new PhotoViewer(faceChoice));
  const sides = useSides(photo);
  useEffect(
    () =>
      viewer.tapped.subscribe((face) => {
        if (face) session.face.value = face;
      }),
    [viewer, session],
  );
  useEffect(() => {
    if (session.args.get(startToolArg) === 'makeup') track('NU_selectface', { general_record: 1 });
  }, [session]);
  return <PhotoView viewer={viewer} photo={photo.path} regions={photo.faces} sides={sides} />;
}

function useSides({ path, faces = [] }: PickedPhoto): ReadonlyMap<Rect, FaceSides> | undefined {
  const [sides, setSides] = useState<ReadonlyMap<Rect, FaceSides>>();
  useEffect(() => {
    const end = new AbortController();
    measureSides(path, faces, end.signal).then(setSides, (error) => {
      if (end.signal.aborted) return;
      appLogWarning('The faces of a photo were not measured', error);
      setSides(new Map());
    });
    return () => end.abort();
  }, [path, faces]);
  return sides;
}
