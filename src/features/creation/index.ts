export { GenerateBar } from './GenerateBar';
