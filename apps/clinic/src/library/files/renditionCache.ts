import type { FileSystem, UserFiles } from '#/device/files/UserFiles';

/*
 * Renditions are pictures as wide as this device's screen, which the server makes of large ones. Each has the id of its
 * file, and is shown until the original is here. They may be deleted at any time, since they can be fetched again.
 */

type Files = Pick<UserFiles, 'renditions'>;

/** Null without a rendition. */
export const readRenditionUri = async ({ renditions }: Files, fileId: string): Promise<string | null> => {
  const { size = 0 } = (await renditions.stat(fileId).catch(() => null)) ?? {};
  return size > 0 ? renditions.uri(fileId).catch(() => null) : null;
};

/** A stream for the rendition's bytes. The rendition exists once the stream is closed. */
export const renditionTarget = ({ renditions }: Files, fileId: string) => renditions.writable(fileId);

const listWithSizes = async (renditions: FileSystem) => {
  const keys = await renditions.list();
  const stats = await Promise.all(keys.map((key) => renditions.stat(key)));
  return keys.flatMap((key, at) => {
    const stat = stats[at];
    return stat ? [{ key, size: stat.size }] : [];
  });
};

/** Null where it can't be measured. */
export const measureRenditionCache = async ({
  renditions,
}: Files): Promise<{ bytes: number; files: number } | null> => {
  try {
    const kept = await listWithSizes(renditions);
    return { bytes: kept.reduce((sum, { size }) => sum + size, 0), files: kept.length };
  } catch {
    return null;
  }
};

/** Removes what can be removed, and resolves to the number of bytes that it freed. */
export const clearRenditionCache = async ({ renditions }: Files): Promise<number> => {
  const kept = await listWithSizes(renditions).catch(() => []);
  const freed = kept.map(({ key, size }) =>
    renditions.remove(key).then(
      () => size,
      () => 0,
    ),
  );
  return (await Promise.all(freed)).reduce((sum, size) => sum + size, 0);
};
