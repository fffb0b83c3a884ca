export { FaceDrawPanel } from './FaceDrawPanel';
