import { createHash, randomUUID } from 'node:crypto';
import { createReadStream, createWriteStream } from 'node:fs';
import { mkdir, open, readdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { demandRoom } from '../store/demandRoom.ts';
import { ifThere } from '../store/ifThere.ts';
import type { Store } from '../store/store.ts';
import type { ObjectStorage, PartPlace } from './ObjectStorage.ts';
import { signedAddressesOf } from './signedAddresses.ts';

/** Renames a file for good: without `sync`, a power cut could undo it after devices were told that the file is here. */
const moveTo = async (path: string, from: string) => {
  await rename(from, path);
  // On Windows, folders can't be opened.
  if (process.platform === 'win32') return;
  const folder = await open(dirname(path));
  await folder.sync().finally(() => folder.close());
};

/** Object storage in a folder of this machine. */
export const makeFolderStorage = (folder: string, store: Store) => {
  const addresses = signedAddressesOf(store);
  const whole = (key: string) => join(folder, 'whole', key);
  const partsOf = (uploadId: string) => join(folder, 'parts', uploadId);

  /** A file has its name only once it is there whole, also after a power cut. Returns the ETag. */
  const save = async (path: string, content: Readable, temporary: string): Promise<string> => {
    const hash = createHash('md5');
    try {
      await pipeline(
        content,
        async function* (pieces: AsyncIterable<Buffer>) {
          for await (const piece of pieces) {
            hash.update(piece);
            yield piece;
          }
        },
        createWriteStream(temporary, { flush: true }),
      );
      await moveTo(path, temporary);
      return hash.digest('hex');
    } finally {
      await rm(temporary, { force: true });
    }
  };

  const partPaths = async (uploadId: string) => {
    const names = (await ifThere(readdir(partsOf(uploadId)))) ?? [];
    const arrived = names.filter((name) => /^\d+$/.test(name));
    return arrived.sort((one, other) => Number(one) - Number(other)).map((name) => join(partsOf(uploadId), name));
  };

  /** The contents of the files, one after the other. */
  const joined = (paths: readonly string[]) =>
    Readable.from(
      (async function* () {
        for (const path of paths) yield* createReadStream(path) as AsyncIterable<Buffer>;
      })(),
    );

  const contentOf = async (paths: readonly string[]) => {
    const hash = createHash('md5');
    let size = 0;
    for await (const piece of joined(paths)) {
      hash.update(piece);
      size += piece.length;
    }
    return { size, etag: hash.digest('hex') };
  };

  const storage: ObjectStorage = {
    tellsOfParts: true,
    begin: async () => {
      await mkdir(folder, { recursive: true });
      await demandRoom(folder);
      const uploadId = randomUUID();
      await mkdir(partsOf(uploadId), { recursive: true });
      return uploadId;
    },
    partAddress: async ({ key, uploadId, partNumber, size }, expiresAt, origin) =>
      addresses.sign(origin, key, { upload: uploadId, part: partNumber, size }, expiresAt),
    arrived: async (_key, uploadId) => contentOf(await partPaths(uploadId)),
    complete: async (key, uploadId) => {
      const paths = await partPaths(uploadId);
      await mkdir(dirname(whole(key)), { recursive: true });
      if (paths.length === 1) await moveTo(whole(key), paths[0] as string);
      else await save(whole(key), joined(paths), join(partsOf(uploadId), 'joined'));
      await storage.abort(key, uploadId);
    },
    abort: (_key, uploadId) => rm(partsOf(uploadId), { recursive: true, force: true }),

    find: async (key) => ((await ifThere(stat(whole(key)))) ? contentOf([whole(key)]) : undefined),
    address: async (key, _contentType, expiresAt, origin) => addresses.sign(origin, key, {}, expiresAt),
    read: (key) => readFile(whole(key)),
    write: async (key, content) => {
      await mkdir(dirname(whole(key)), { recursive: true });
      return save(whole(key), Readable.from([content]), `${whole(key)}.new`);
    },
    remove: (key) => rm(whole(key), { force: true }),
  };

  return {
    ...storage,
    open: (key: string, range: { start: number; end: number }): Readable => createReadStream(whole(key), range),
    /** Stores a part and returns its ETag; undefined when the upload has ended. */
    receive: ({ uploadId, partNumber }: PartPlace, content: Readable): Promise<string | undefined> => {
      const path = join(partsOf(uploadId), String(partNumber));
      return ifThere(save(path, content, `${path}-${randomUUID()}`));
    },
  };
};

export type FolderStorage = ReturnType<typeof makeFolderStorage>;
