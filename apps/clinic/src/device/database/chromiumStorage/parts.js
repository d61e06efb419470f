/* What the changed places of the driver use of ours (`changes.mjs`). */
export { GatheredFile } from '../GatheredFile.js';
export { MemoryFile } from '../MemoryFile.js';
export { addWords } from './addWords.js';
export { LogFile } from './LogFile.js';
export { LoggedPages } from './LoggedPages.js';
export { lendPage } from './lendPage.js';
