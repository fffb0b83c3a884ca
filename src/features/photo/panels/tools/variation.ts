import { ModelType } from '../../../../data/codes';
import { track } from '../../../../tracking/events';
import type { ResultPageState } from '../../result/page-state';
import { followUp } from '../follow-ups/follow-up';
import type { ResultTool } from './tool';

export const variation: ResultTool = {
  name: 'variation',
  icon: '/assets/images/ic_result_variation.png',
  label: ({ variation }) => variation,
  isFor: ({ draw }) => draw.peek().values.template.modelType === ModelType.aiPhoto,
  open: drawVariation,
};

function drawVariation(page: ResultPageState): void {
  const values = page.results.selected.peek()?.draw.peek().values;
  if (!values) return;
  track('Variation_start', { model_id: values.template.id });
  followUp(page, 'variation', { ...values, forceDefaultPose: false });
}
