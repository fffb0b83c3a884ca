import type { Face } from '../base/faces.ts';
import { splitPeople } from '../base/people.ts';
import { soften } from '../base/planes.ts';
import { isSeen } from '../base/seen-people.ts';
import { withoutHaze, withoutSpecks } from '../base/specks.ts';
import type { People } from './frame.ts';

/** Whoever only came into a photo by chance, far behind or at its edge, stays behind. */
export async function withoutBystanders({ photo, mask, faces: all }: People): Promise<People> {
  // Now and then a wall passes for a face, though for nobody's body.
  const faces = all.filter((face) => isSeen(mask, photo, face));
  const tallOf = ({ top, bottom }: Face) => bottom - top;
  const tallest = Math.max(...faces.map(tallOf));
  const isNear = (face: Face) => {
    const isAtEdge = Math.min(face.left, photo.width - face.right) < tallOf(face);
    return tallOf(face) > tallest * (isAtEdge ? 0.7 : 0.5);
  };
  if (faces.every(isNear)) return { photo, mask, faces };
  const owners = await splitPeople(photo, mask, faces);
  const near = faces.filter(isNear);
  /** Below their faces are their own bodies, whatever colours those share with somebody behind. */
  const isBody = (x: number, y: number) =>
    near.some((face) => y > face.bottom && Math.abs(x - (face.left + face.right) / 2) < tallOf(face) * 1.8);
  const far = new Float32Array(mask.length);
  for (const [at, owner] of owners.entries())
    if (owner >= 0 && !isNear(faces[owner] as Face) && !isBody(at % photo.width, Math.floor(at / photo.width)))
      far[at] = 1;
  const gone = soften(far, photo.width, photo.height, Math.max(photo.width, photo.height) / 250);
  const left = mask.map((value, at) => value * (1 - (gone[at] as number)));
  return { photo, mask: withoutHaze(withoutSpecks(left, photo, near, 0), photo), faces: near };
}
