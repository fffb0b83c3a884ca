import type { DrawModel } from '../../data/draw-model';
import type { PageArgs } from '../../navigation/page-args';

/** One thing that templates can open. */
export interface Target {
  isFor(template: DrawModel): boolean;
  open(template: DrawModel, args: PageArgs): void | Promise<void>;
}
