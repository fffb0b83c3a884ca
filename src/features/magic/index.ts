export { PaintOptions } from './PaintOptions';
