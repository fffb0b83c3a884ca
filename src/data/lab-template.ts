import { ModelType } from './codes';
import { makeDrawModel } from './draw-model';

/** Stands for all pictures of the lab. Clips with the same id are of another kind. */
export const labTemplate = makeDrawModel({ id: 40000, name: 'DIY', modelType: ModelType.diyLab });
