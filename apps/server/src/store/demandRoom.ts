import { statfs } from 'node:fs/promises';

/** Disk space that is left to the database: without it, nobody could even delete anything. */
const RESERVED_BYTES = 500 * 1024 * 1024;

/** Throws when the folder's disk has no room for `bytes` more. */
export const demandRoom = async (folder: string, bytes = 0): Promise<void> => {
  const { bavail, bsize } = await statfs(folder);
  if (bavail * bsize < RESERVED_BYTES + bytes) throw new Error(`The disk is almost full: ${folder} takes no more`);
};
