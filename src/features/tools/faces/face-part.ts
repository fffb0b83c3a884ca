import { useValue } from '../../../common/signals';
import { expandRectInImage } from '../../../media/faces/room';
import { areaOf } from '../../../platform/rects';
import type { EditorSession } from '../engine/session';
import type { PartRule } from '../engine/tool';

/** What belongs to one face: the one that the user has chosen, otherwise the largest. The others are left out. */
export const facePart = (edge: 0 | 24): PartRule => ({
  of(photo, chosen) {
    const faces = photo.faces ?? [];
    const face = chosen ?? faces.toSorted((a, b) => areaOf(b) - areaOf(a)).at(0);
    const others = faces.filter((other) => other !== face);
    return face && expandRectInImage(face, others, 1.6, photo);
  },
  quality: 85,
  edge,
});

/** False while the user has to say which of several faces is meant. */
export function useIsFaceSure({ photo, face }: EditorSession): boolean {
  const { faces = [] } = useValue(photo);
  return useValue(face) !== undefined || faces.length < 2;
}
