export { applyUpdate } from './phone/runUpdate';
