import { DAY_MS, DAY_SECONDS } from '@quorvelane/domain/durations';
import { MAX_UPLOAD_SIZE_BYTES } from '@quorvelane/domain/fileCollections';
import { makeKeyedMutex } from '@quorvelane/domain/makeMutex';
import type { StoredRow } from '@quorvelane/domain/tables';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { toContentType } from './fileHeaders.ts';
import { type FileOwner, fileKey } from './fileKey.ts';
import type { ObjectStorage, PartPlace } from './ObjectStorage.ts';
import { makeRendition, type RenditionSize, renditionKey } from './renditions.ts';
import { type NewObject, type OpenUpload, type StoredObject, storedObjectsOf } from './storedObjects.ts';

/** The smallest part that S3 accepts, the last one excepted. */
const PART_BYTES = 5 * 1024 * 1024;
/** Passes a proxy that nobody has set up for files: nginx then takes 1 MiB. */
const SMALL_PART_BYTES = 1_000_000;

const HOUR_SECONDS = 3600;

/** Unfinished uploads are given up after so many days: their addresses have expired long before. */
const UPLOAD_DAYS = 7;
/** Objects without a `files` row are deleted after so many days: a device may send its rows after weeks offline. */
const UNCLAIMED_DAYS = 90;
/** By then, every device that is in use has heard that a file is lost. Nobody waits for it any longer. */
const ASKED_DAYS = 7;

/** Fewer than the threads of Node's pool, which reading files and hashing passwords need, too. */
const PICTURES_AT_ONCE = 3;
const RENDITION_TYPE = 'image/webp';

const inSeconds = (seconds: number) => Math.floor(Date.now() / 1000) + seconds;
const daysAgo = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString();

export type UploadPlan =
  | { mode: 'single'; url: string }
  | {
      mode: 'multipart';
      uploadId: string;
      key: string;
      partSize: number;
      parts: { partNumber: number; url: string }[];
    };

type File = FileOwner & { id: string; mime_type?: string | null };

/**
 * The bytes of files: how they come, who is told of it, and where they are fetched. A file's content is never replaced:
 * devices keep their copies for good.
 */
export const makeObjects = (services: Pick<Services, 'store' | 'rows'>, storage: ObjectStorage) => {
  const { store, rows } = services;
  const stored = storedObjectsOf(store);
  let needsTidying = false;
  rows.whenRemoved('files', (file) => {
    stored.release(fileKey(file));
    needsTidying = true;
  });

  /** A mutex for each object. */
  const inTurn = makeKeyedMutex();

  let lastSlot = 0;
  /** Pictures are made a few at a time, however many a page asks for: each takes as much memory as its whole file. */
  const whenFree = <T>(work: () => Promise<T>): Promise<T> => {
    lastSlot = (lastSlot + 1) % PICTURES_AT_ONCE;
    return inTurn(`picture ${lastSlot}`, work);
  };

  /** The row of the file that an object is, or was made of. */
  const readFile = (key: string) => {
    const [original = ''] = key.split('.');
    const file = rows.read('files', original.slice(original.lastIndexOf('/') + 1));
    return file && fileKey(file) === original ? file : undefined;
  };

  /** Writes the file's row and those of its documents anew. */
  const renew = (file: StoredRow<'files'> & { id: string }, standing: { upload_status?: 'queued' | 'failed' } = {}) => {
    const news = { ...standing, updated_at: new Date().toISOString() };
    applyChange(services, null, { table: 'files', id: file.id, row: { ...file, ...news } });
    for (const document of rows.find('patient_documents', { file_id: file.id })) {
      applyChange(services, null, { table: 'patient_documents', id: document.id, row: { ...document, ...news } });
    }
  };

  const noteArrival = (object: NewObject) =>
    store.transaction(() => {
      stored.add(object);
      const file = readFile(object.key);
      // Writing the rows is enough: `withArrival` adds that the file is here.
      if (file) renew(file);
    });

  /** Also finds objects that only the storage knows of: the database may have been restored from a backup. */
  const find = async (key: string, contentType?: string | null): Promise<StoredObject | undefined> => {
    const known = stored.find(key);
    if (known) return known;
    const content = await storage.find(key);
    if (!content) return undefined;
    const { size: size_bytes, etag } = content;
    const content_type = toContentType(contentType);
    noteArrival({ key, size_bytes, etag, content_type, upload_id: null });
    return stored.find(key);
  };

  const end = async ({ id, key }: OpenUpload) => {
    await storage.abort(key, id);
    stored.removeUpload(id);
  };

  const finish = async (upload: OpenUpload): Promise<void> => {
    const { id, key, size_bytes, content_type } = upload;
    const known = await find(key, content_type);
    const { size, etag } = await storage.arrived(key, id);
    if (known) {
      await end(upload);
      // The same content again: its sender never heard that it had arrived.
      if (size > 0 && etag !== known.etag) throw new ApiError('CONFLICT');
      return;
    }
    if (size > size_bytes) {
      await end(upload);
      throw new ApiError('PAYLOAD_TOO_LARGE');
    }
    if (size < size_bytes) throw new ApiError('NOT_FOUND');
    await storage.complete(key, id);
    store.transaction(() => {
      stored.removeUpload(id);
      noteArrival({ key, size_bytes, content_type, etag, upload_id: id });
    });
  };

  const findSent = async (file: File): Promise<StoredObject> => {
    const key = fileKey(file);
    // Waits for an upload that is just being completed: only that records the object with its upload's id.
    const object = stored.find(key) ?? (await inTurn(key, () => find(key, file.mime_type)));
    if (!object) throw new ApiError('NOT_FOUND');
    return object;
  };

  const write = async (key: string, content: Buffer, contentType: string) => {
    const etag = await storage.write(key, content, contentType);
    return { key, size_bytes: content.length, etag, content_type: contentType, upload_id: null };
  };

  return {
    origin: storage.origin,
    find: stored.find,
    hasRecord: (key: string): boolean => readFile(key) !== undefined,

    planUpload: async (
      file: File,
      { sizeBytes, contentType, inSmallParts }: { sizeBytes: number; contentType: string; inSmallParts?: boolean },
      origin: string,
    ): Promise<UploadPlan> => {
      if (sizeBytes > MAX_UPLOAD_SIZE_BYTES) throw new ApiError('PAYLOAD_TOO_LARGE');
      const key = fileKey(file);
      if ((stored.find(key)?.size_bytes ?? sizeBytes) !== sizeBytes) throw new ApiError('CONFLICT');
      const uploadId = await inTurn(key, async () => {
        // A new upload replaces an unfinished one of the same file.
        for (const upload of stored.findUploadsOf(key)) await end(upload);
        const content_type = toContentType(contentType);
        const id = await storage.begin(key, content_type);
        stored.addUpload({ id, key, size_bytes: sizeBytes, content_type, begun_at: new Date().toISOString() });
        return id;
      });
      const partSize = inSmallParts && !storage.origin ? SMALL_PART_BYTES : PART_BYTES;
      const parts = await Promise.all(
        Array.from({ length: Math.ceil(sizeBytes / partSize) }, async (_, index) => {
          const place = { partNumber: index + 1, size: Math.min(partSize, sizeBytes - index * partSize) };
          const url = await storage.partAddress({ key, uploadId, ...place }, inSeconds(HOUR_SECONDS), origin);
          return { partNumber: place.partNumber, url };
        }),
      );
      const [first] = parts;
      if (first && parts.length === 1 && storage.tellsOfParts) return { mode: 'single', url: first.url };
      return { mode: 'multipart', uploadId, key, partSize, parts };
    },

    /** Completes an upload whose only part has arrived: nobody calls `completeUpload` for it. */
    partArrived: ({ key, uploadId, size }: PartPlace): Promise<void> =>
      inTurn(key, async () => {
        const upload = stored.findUpload(uploadId, key);
        if (upload?.size_bytes === size) await finish(upload);
      }),

    completeUpload: (file: File, uploadId: string): Promise<void> => {
      const key = fileKey(file);
      return inTurn(key, async () => {
        const upload = stored.findUpload(uploadId, key);
        if (upload) return finish(upload);
        // The answer to the first try may have been lost.
        if (stored.find(key)?.upload_id !== uploadId) throw new ApiError('NOT_FOUND');
      });
    },

    abortUpload: (file: File, uploadId: string): Promise<void> => {
      const key = fileKey(file);
      return inTurn(key, async () => {
        const upload = stored.findUpload(uploadId, key);
        if (upload) await end(upload);
      });
    },

    signDownload: async (file: File, origin: string): Promise<string> => {
      const { key, content_type } = await findSent(file);
      return storage.address(key, content_type, inSeconds(HOUR_SECONDS), origin);
    },

    signImage: async (file: File, size: RenditionSize, origin: string): Promise<string> => {
      const picture = await findSent(file);
      const key = renditionKey(picture.key, size);
      const make = async () => {
        if (stored.find(key)) return;
        const content = await makeRendition(await storage.read(picture.key), size);
        if (!content) throw new ApiError('UNPROCESSABLE_CONTENT');
        stored.add(await write(key, content, RENDITION_TYPE));
      };
      if (!stored.find(key)) await whenFree(() => inTurn(key, make));
      // Screens keep the address for a day. It is the same all day, so that the browser needs no second copy.
      const expiresAt = (Math.floor(Date.now() / DAY_MS) + 3) * DAY_SECONDS;
      return storage.address(key, RENDITION_TYPE, expiresAt, origin);
    },

    /** Stores a file that the server itself has made. */
    put: async (file: File, content: Buffer, contentType: string): Promise<void> => {
      noteArrival(await write(fileKey(file), content, contentType));
    },

    /** To be called when a device brings the file's row back, or one of its documents'. */
    noteRestored: (fileId: string): void => {
      stored.addRestored(fileId);
      needsTidying = true;
    },

    /** Whether there is something new to tidy since the last call. */
    takeTidying: (): boolean => {
      const was = needsTidying;
      needsTidying = false;
      return was;
    },

    /**
     * Deletes from the storage the objects of deleted files, uploads that were given up, and objects without a row. Of
     * files that devices restored it finds out which are lost: whoever has one then sends it again. If nobody does, the
     * clinic reads that, too.
     */
    tidy: async (signal: AbortSignal): Promise<void> => {
      for (const { id, asked_at } of stored.restored()) {
        const file = rows.read('files', id);
        const look = () => file && inTurn(fileKey(file), () => find(fileKey(file), file.mime_type));
        if (!asked_at) await look();
        signal.throwIfAborted();
        store.transaction(() => {
          const lost = rows.read('files', id);
          if (!lost || stored.find(fileKey(lost))) return stored.removeRestored(id);
          if (!asked_at) {
            renew(lost, { upload_status: 'queued' });
            stored.noteAsked(id);
          } else if (asked_at < daysAgo(ASKED_DAYS)) {
            renew(lost, { upload_status: 'failed' });
            stored.removeRestored(id);
          }
        });
      }
      for (const { key } of stored.findUnclaimed(daysAgo(UNCLAIMED_DAYS))) {
        store.transaction(() => (readFile(key) ? stored.claim(key) : stored.release(key)));
      }
      const lost = stored.removals();
      const uploads = [...lost.flatMap(stored.findUploadsOf), ...stored.findOldUploads(daysAgo(UPLOAD_DAYS))];
      for (const upload of uploads) {
        await inTurn(upload.key, () => end(upload));
        signal.throwIfAborted();
      }
      for (const key of lost) {
        await inTurn(key, async () => {
          // The file may have been uploaded again.
          if (!stored.find(key)) await storage.remove(key);
          signal.throwIfAborted();
          stored.removed(key);
        });
      }
    },
  };
};

export type Objects = ReturnType<typeof makeObjects>;
