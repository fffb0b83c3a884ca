export { cutBehindOverlay } from './behind-overlay';
export { CompareButton } from './CompareButton';
export { DrawingRing } from './DrawingRing';
export { ChooseLabel, GenerateBar } from './GenerateBar';
export { isUserHelpPending, markUserHelpShown } from './guides/user-help';
export { PictureBefore } from './PictureBefore';
export { PromptField } from './PromptField';
export { pictureTouches } from './picture-touches';
export { SensitiveVeil } from './SensitiveVeil';
