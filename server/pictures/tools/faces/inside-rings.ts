import type { Size } from '../../../art/kit/picture.ts';
import type { Face } from '../../base/faces.ts';
import { polygon } from '../../base/mesh.ts';
import { drawnMask, type Mask } from '../../base/photo.ts';

/** Where everybody's lips, eyes or other parts are that rings of the mesh go around. */
export const insideRings = (size: Size, faces: readonly Face[], ...rings: (readonly number[])[]): Promise<Mask> =>
  drawnMask(faces.flatMap((face) => rings.map((ring) => `<polygon points="${polygon(face, ring)}"/>`)).join(''), size);
