export { startPopups } from './home-start';
export { openByValues } from './open-values';
