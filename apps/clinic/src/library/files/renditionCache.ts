import type { FileSystem, UserFiles } from '#/device/files/UserFiles';

/*
 * Pictures as wide as this device's screen, made by the server of large ones. Each is named after its file and stands in
 * for it until the original is here. They can be had again, so they may be cleared away at any time.
 */

type Files = Pick<UserFiles, 'renditions'>;

/** Null when there is none. */
export const readRenditionUri = async ({ renditions }: Files, fileId: string): Promise<string | null> => {
  const { size = 0 } = (await renditions.stat(fileId).catch(() => null)) ?? {};
  return size > 0 ? renditions.uri(fileId).catch(() => null) : null;
};

/** Takes the rendition's bytes. It is there once the stream is closed. */
export const renditionTarget = ({ renditions }: Files, fileId: string) => renditions.writable(fileId);

const listWithSizes = async (renditions: FileSystem) => {
  const keys = await renditions.list();
  const stats = await Promise.all(keys.map((key) => renditions.stat(key)));
  return keys.flatMap((key, at) => {
    const stat = stats[at];
    return stat ? [{ key, size: stat.size }] : [];
  });
};

/** Null: the device can't say. */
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

/** Resolves with the bytes that are free now. What can't be removed stays. */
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
