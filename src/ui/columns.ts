import type { Size } from '../platform/window';

/** Hands photos out to columns of one width: each goes on below the shortest. */
export function intoColumns<Photo extends Size>(photos: readonly Photo[], count: number): Photo[][] {
  const columns = Array.from({ length: count }, () => ({ height: 0, photos: [] as Photo[] }));
  for (const photo of photos) {
    const shortest = columns.reduce((best, next) => (next.height < best.height ? next : best));
    shortest.photos.push(photo);
    shortest.height += photo.height / photo.width;
  }
  return columns.map((column) => column.photos);
}
