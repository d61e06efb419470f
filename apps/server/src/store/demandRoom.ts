import { statfs } from 'node:fs/promises';

/** The disk's last room is the database's: without it, nobody could even delete anything. */
const RESERVED_BYTES = 500 * 1024 * 1024;

/** Throws when the folder's disk has no room for so much more. */
export const demandRoom = async (folder: string, bytes = 0): Promise<void> => {
  const { bavail, bsize } = await statfs(folder);
  if (bavail * bsize < RESERVED_BYTES + bytes) throw new Error(`The disk is almost full: ${folder} takes no more`);
};
