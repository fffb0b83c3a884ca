import { useValue } from '../../common/signals';
import type { PhotoViewer } from '../../editor/viewers/photo-viewer';
import { useSourceAddress } from '../../ui/source-address';
import styles from './PictureBefore.module.css';

interface PictureBeforeProps {
  /** Shows the picture as it is now. */
  viewer: Pick<PhotoViewer, 'photo' | 'view'>;
  /** What it was made from. */
  source: string;
  isShown: boolean;
}

/** What a picture was made from, in its very place, however closely that is looked at. */
export function PictureBefore({ viewer, source, isShown }: PictureBeforeProps) {
  const photo = useValue(viewer.photo);
  const address = useSourceAddress(source, () => undefined);
  if (photo.kind !== 'loaded' || !address) return null;
  const { x, y, scale } = viewer.view;
  const place = { left: x, top: y, width: photo.value.width * scale, height: photo.value.height * scale };
  return (
    <div className={styles.before} data-shown={isShown || undefined} aria-hidden={!isShown}>
      <img src={address} alt="" decoding="sync" style={place} />
    </div>
  );
}
