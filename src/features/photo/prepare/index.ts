export { showNumberSheet } from './NumberSheet';
export { isPresetModelId } from './preset';
export { StrengthPanel } from './StrengthPanel';
