import { ModelType, TemplateId } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import type { ResultToolType } from '../../navigation/routes';

/** Which templates stand for an editing tool; the first row that fits holds. */
const tools: readonly [tool: ResultToolType, id: number, modelType?: number][] = [
  ['enhancer', TemplateId.enhancer],
  ['dress-up', TemplateId.dressUp, ModelType.dressUp],
  ['background', TemplateId.background],
  ['chat-edit', TemplateId.chatEdit],
  ['ai-muscle', TemplateId.muscle, ModelType.muscle],
  ['makeup', TemplateId.makeup, ModelType.makeup],
  ['ai-hair', TemplateId.hair, ModelType.hair],
  ['removal', TemplateId.removal],
];

/** The tool that a template stands for, if any. */
export const toolOf = (template: DrawModel): ResultToolType | undefined =>
  tools.find(([, id, modelType]) => template.id === id || template.modelType === modelType)?.[0];
