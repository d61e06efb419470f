import { createHash, randomUUID } from 'node:crypto';
import { createReadStream, createWriteStream } from 'node:fs';
import { mkdir, readdir, rename, rm, stat, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { Store } from '../store/store.ts';
import type { ObjectStorage, Part, PartPlace } from './ObjectStorage.ts';
import { signedAddressesOf } from './signedAddresses.ts';

const PART_ADDRESS_SECONDS = 3600;

const isMissing = (error: unknown) => (error as NodeJS.ErrnoException).code === 'ENOENT';

const etagOf = async (path: string): Promise<string> => {
  const hash = createHash('md5');
  for await (const piece of createReadStream(path)) hash.update(piece);
  return hash.digest('hex');
};

/** Object storage in a folder of this machine. A file is there whole or not at all, also after a power cut. */
export const makeFolderStorage = (folder: string, store: Store) => {
  const pathOf = (key: string) => join(folder, 'whole', key);
  const uploadFolder = (uploadId: string) => join(folder, 'uploads', uploadId);
  const addresses = signedAddressesOf(store);

  const replaceBy = async (path: string, fill: (temporary: string) => Promise<void>) => {
    const temporary = join(folder, `arriving-${randomUUID()}`);
    await mkdir(dirname(path), { recursive: true });
    try {
      await fill(temporary);
      await rename(temporary, path);
    } finally {
      await rm(temporary, { force: true });
    }
  };

  const parts: ObjectStorage['parts'] = async (_key, uploadId) => {
    const names = await readdir(uploadFolder(uploadId)).catch((error) => {
      if (isMissing(error)) return [];
      throw error;
    });
    const arrived: Part[] = [];
    for (const partNumber of names.map(Number).sort((one, other) => one - other)) {
      const path = join(uploadFolder(uploadId), String(partNumber));
      arrived.push({ partNumber, size: (await stat(path)).size, etag: await etagOf(path) });
    }
    return arrived;
  };

  const storage: ObjectStorage = {
    tellsOfArrivals: true,
    begin: async () => {
      const uploadId = randomUUID();
      await mkdir(uploadFolder(uploadId), { recursive: true });
      return uploadId;
    },
    partAddress: async ({ key, uploadId, partNumber, size }, origin) => {
      const expiresAt = Math.floor(Date.now() / 1000) + PART_ADDRESS_SECONDS;
      return addresses.sign(origin, key, { upload: uploadId, part: partNumber, size }, expiresAt);
    },
    parts,
    complete: async (key, uploadId, arrived) => {
      const paths = arrived.map(({ partNumber }) => join(uploadFolder(uploadId), String(partNumber)));
      await replaceBy(pathOf(key), async (temporary) => {
        if (paths.length === 1) return rename(paths[0] as string, temporary);
        await pipeline(
          async function* () {
            for (const path of paths) yield* createReadStream(path);
          },
          createWriteStream(temporary, { flush: true }),
        );
      });
      await rm(uploadFolder(uploadId), { recursive: true, force: true });
    },
    abort: (_key, uploadId) => rm(uploadFolder(uploadId), { recursive: true, force: true }),

    address: async (key, { expiresAt }, origin) => addresses.sign(origin, key, {}, expiresAt),
    write: (key, content) => replaceBy(pathOf(key), (temporary) => writeFile(temporary, content, { flush: true })),
    read: async (key) => createReadStream(pathOf(key)),
    remove: (key) => rm(pathOf(key), { force: true }),
  };

  return {
    ...storage,
    pathOf,
    /** Takes in one part; its ETag. `undefined`: the upload has ended meanwhile. */
    receive: async ({ uploadId, partNumber }: PartPlace, body: Readable): Promise<string | undefined> => {
      const hash = createHash('md5');
      const path = join(uploadFolder(uploadId), String(partNumber));
      const temporary = join(folder, `arriving-${randomUUID()}`);
      try {
        await pipeline(
          body,
          async function* (pieces: AsyncIterable<Buffer>) {
            for await (const piece of pieces) {
              hash.update(piece);
              yield piece;
            }
          },
          createWriteStream(temporary, { flush: true }),
        );
        await rename(temporary, path);
        return hash.digest('hex');
      } catch (error) {
        if (isMissing(error)) return undefined;
        throw error;
      } finally {
        await rm(temporary, { force: true });
      }
    },
  };
};

export type FolderStorage = ReturnType<typeof makeFolderStorage>;
