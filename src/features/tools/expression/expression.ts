import { makeDrawModel } from '../../../data/draw-model';
import { postExpression } from '../../../net/api/drawing';
import { fetchExpressionOptions } from '../../../net/api/lists';
import { withFaces } from '../engine/photo-needs';
import type { Tool, ToolChoice } from '../engine/tool';
import { facePart } from '../faces/face-part';
import { OptionList } from '../panels/option-list';

interface ExpressionChoice extends ToolChoice {
  expression: string;
}

export const expressions = new OptionList(fetchExpressionOptions);

export const template = makeDrawModel({ name: 'Expression' });

/** Changes how one face looks at us. */
export const expression: Tool<ExpressionChoice> = {
  name: 'expression',
  photo: withFaces,
  part: facePart(24),
  request: ({ expression }, { photo = '' }, signal) => postExpression(photo, expression, signal),
  adScene: 'expression',
  pictures: 1,
};
