import { storedFacesDirectory, temporaryDirectory } from '../../data/directories';
import {
  deleteFaceHistoryRow,
  demoFacePath,
  type FaceHistoryEntry,
  listFaceHistory,
  moveFace,
} from '../../data/face-history';
import { files } from '../../platform/files';

/**
 * The faces that the user may draw with again, latest first. One whose file has gone is looked for where such files lie
 * now, and forgotten when it isn't there either.
 */
export async function copyDiyLabFaces(): Promise<FaceHistoryEntry[]> {
  const faces = await listFaceHistory();
  if (faces.some(({ asset }) => asset)) await demoFacePath();
  const kept: FaceHistoryEntry[] = [];
  for (const face of faces) {
    const found = await find(face);
    if (found === undefined) {
      await deleteFaceHistoryRow(face.id);
    } else {
      if (found !== face.localPath) await moveFace(face.id, found);
      kept.push({ ...face, localPath: found });
    }
  }
  return kept;
}

async function find({ localPath, asset }: FaceHistoryEntry): Promise<string | undefined> {
  const folder = asset ? temporaryDirectory() : storedFacesDirectory();
  const moved = `${folder}/${localPath.split('/').at(-1)}`;
  for (const path of [localPath, moved]) {
    if (await files.exists(path)) return path;
  }
  return undefined;
}
