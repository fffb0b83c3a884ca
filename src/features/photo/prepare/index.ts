export { showNumberSheet } from './NumberSheet';
export { PromptField } from './PromptField';
export { isPresetModelId } from './preset';
export { StrengthPanel } from './StrengthPanel';
