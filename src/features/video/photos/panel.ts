import type { DrawModel } from '../../../data/draw-model';
import type { AnyRoute } from '../../../navigation/route';
import type { Path } from '../../../platform/files';
import type { PhotoClip } from './photo-clip';

/** A photo is being cut; back ends that first. */
export interface Cropping {
  end(): void;
}

export interface PanelProps {
  template: DrawModel;
  /** Of the page that the panel belongs to. */
  route: AnyRoute;
  /** The photo that the page was opened with. */
  given: Path | undefined;
  setCropping(cropping: Cropping | undefined): void;
  onGenerate(clip: PhotoClip): void;
}

/** `input_element`: 1 is made of two people, 3 of two pictures, 2 of one photo. */
export const hasPairFirst = ({ inputElement }: DrawModel): boolean => inputElement === 1 || inputElement === 3;
