/* The driver that stores a database in Chromium: the package's, which the build changes in some places. */
export { OPFSWriteAheadVFS } from '@journeyapps/wa-sqlite/src/examples/OPFSWriteAheadVFS.js';
export { WriteAhead } from '@journeyapps/wa-sqlite/src/examples/WriteAhead.js';
export { LogFile } from './parts.js';
