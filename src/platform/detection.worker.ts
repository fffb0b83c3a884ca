import { appLogError } from '../common/logger';
import type { DetectionCalls, Point } from './detection';
import { clipped } from './rects';
import { irisPoints, measureFace, pitchOf, yawOf } from './vision/face-mesh';
import { findFaces } from './vision/faces';
import { type ModelName, models } from './vision/models';
import { findObjects } from './vision/objects';
import { answerCalls } from './worker-answers';

/** Gives nothing when one of the models can't be loaded; the next request tries again. */
async function load<Name extends ModelName>(...names: Name[]) {
  try {
    const loaded = await Promise.all(names.map(async (name) => [name, await models[name]()]));
    return Object.fromEntries(loaded) as Record<Name, Awaited<ReturnType<(typeof models)[Name]>>>;
  } catch (error) {
    appLogError(`The models ${names} could not be loaded`, error);
    return undefined;
  }
}

const leastMeshScore = 0.5;

const calls: DetectionCalls = {
  async faces(picture) {
    const loaded = await load('blazeface', 'facemesh');
    return loaded ? findFaces(loaded, picture) : null;
  },

  async mesh(picture, box) {
    const loaded = await load('facemesh', 'iris');
    if (!loaded) return null;
    const part = clipped(box, picture);
    if (part.left >= part.right || part.top >= part.bottom) return undefined;
    const face = measureFace(loaded.facemesh, picture, part, 1.35);
    if (face.score < leastMeshScore) return undefined;
    const { score, roll } = face;
    const landmarks = [...face.points.map(([x, y]): Point => [x, y]), ...irisPoints(loaded.iris, picture, face)];
    return { state: 'successful', score, tongue: 0, pitch: pitchOf(face), yaw: yawOf(face), roll, landmarks };
  },

  async objects(picture) {
    const loaded = await load('centernet');
    return loaded ? findObjects(loaded.centernet, picture) : null;
  },
};

answerCalls(calls);
