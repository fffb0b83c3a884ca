import { makeDrawModel } from '../../../data/draw-model';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { postBodyContour } from '../../../net/api/drawing';
import { fetchBodyContourOptions } from '../../../net/api/lists';
import { bodyPart } from '../bodies/body-part';
import { withPersons } from '../engine/photo-needs';
import type { Tool, ToolChoice } from '../engine/tool';
import { OptionList } from '../panels/option-list';

interface ContourChoice extends ToolChoice {
  mode: string;
  strength: string;
}

export const contourModes = new OptionList(fetchBodyContourOptions);

export const template = makeDrawModel({ name: fixedTexts.bodyContour });

/** Changes the shape of a body. */
export const bodyContour: Tool<ContourChoice> = {
  name: 'body-contour',
  photo: withPersons,
  part: bodyPart,
  request: ({ mode, strength }, { photo = '' }, signal) => postBodyContour(photo, mode, strength, signal),
  adScene: 'bodyContour',
  pictures: 4,
  hasTouchUp: true,
};
