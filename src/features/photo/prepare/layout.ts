import { ModelType } from '../../../data/codes';
import type { DrawModel } from '../../../data/draw-model';
import type { PhotoDrawValues } from '../../../data/photo-draw';
import { anySize, usualSizes } from '../../../editor/crop/cut-sizes';
import type { Path } from '../../../platform/files';
import type { Size } from '../../../platform/window';
import type { CutPhoto } from './cut-photo';

/** What the page offers beside the photo: the crop tool, a second photo, a number, a strength, or nothing. */
export type Layout = 'cropTool' | 'couple' | 'number' | 'strength' | 'plain';

export function layoutOf(template: DrawModel, hasStrength: boolean): Layout {
  if (template.modelType === ModelType.freeCrop || template.supportCustom) return 'cropTool';
  if (template.modelType === ModelType.couple) return 'couple';
  if (template.isEnableNumberInput) return 'number';
  return hasStrength ? 'strength' : 'plain';
}

/** What each layout gets from the page. */
export interface LayoutProps {
  template: DrawModel;
  photos: readonly Path[];
  /** The photo is being cut; all that could still be chosen fades out. */
  isLeaving: boolean;
  onGenerate(
    cut: () => Promise<CutPhoto>,
    choices?: Partial<Pick<PhotoDrawValues, 'prompt' | 'strength' | 'age'>>,
  ): void;
}

/** The sizes in which a template's photo can be cut, the free choice first, and the place of the one to begin with. */
export function offeredSizes({ supportSizes, defaultSizeIndex }: DrawModel): { sizes: Size[]; first: number } {
  const usable = supportSizes?.filter(({ width, height }) => width > 0 && height > 0) ?? [];
  const [own, sizes] = usable.length ? [supportSizes, usable] : [usualSizes, usualSizes];
  const wanted = own?.[defaultSizeIndex];
  const place = wanted ? sizes.indexOf(wanted) : 0;
  return { sizes: [anySize, ...sizes], first: defaultSizeIndex < 0 ? 0 : 1 + Math.max(0, place) };
}
