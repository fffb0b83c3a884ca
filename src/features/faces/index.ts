export { FaceDrawPanel } from './FaceDrawPanel';
export { FaceSection } from './FaceSection';
export { FaceList } from './face-list';
