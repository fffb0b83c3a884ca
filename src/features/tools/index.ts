export { openEditor } from './open-editor';
