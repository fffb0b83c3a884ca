export { LabPanel } from './LabPanel';
export type { LabChoice } from './lab-lists';
