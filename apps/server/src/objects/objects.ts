import { createHash } from 'node:crypto';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { type FileOwner, fileKey } from './fileKey.ts';
import type { ObjectStorage, Part, PartPlace } from './ObjectStorage.ts';
import { type OpenUpload, storedObjectsOf } from './storedObjects.ts';

/** What S3 takes as the smallest part, the last one excepted. */
const PART_BYTES = 5 * 1024 * 1024;

export type UploadPlan =
  | { mode: 'single'; url: string }
  | {
      mode: 'multipart';
      uploadId: string;
      key: string;
      partSize: number;
      parts: { partNumber: number; url: string }[];
    };

type File = FileOwner & { id: string };

/** Of one part its own; of several as S3 has it, which goes by the parts. */
const wholeEtag = ([first, ...others]: readonly Part[]): string => {
  if (!first || others.length === 0) return first?.etag ?? '';
  const hash = createHash('md5');
  for (const { etag } of [first, ...others]) hash.update(Buffer.from(etag, 'hex'));
  return `${hash.digest('hex')}-${others.length + 1}`;
};

/** The bytes of files: how they come, who is told of it, and where they are fetched. Content is never replaced. */
export const makeObjects = (services: Pick<Services, 'store' | 'rows'>, storage: ObjectStorage) => {
  const { store, rows } = services;
  const stored = storedObjectsOf(store);

  /** Also for a row that says nothing new: `withArrival` adds what is known. */
  const tellOfArrival = (key: string) => {
    const id = key.slice(key.lastIndexOf('/') + 1);
    const file = rows.read('files', id);
    if (!file || fileKey(file) !== key) return;
    const updated_at = new Date().toISOString();
    applyChange(services, null, { table: 'files', id, row: { ...file, updated_at } });
    for (const document of rows.find('patient_documents', { file_id: id })) {
      applyChange(services, null, { table: 'patient_documents', id: document.id, row: { ...document, updated_at } });
    }
  };

  const finish = async (upload: OpenUpload): Promise<void> => {
    const { id, key, size_bytes, content_type } = upload;
    const parts = await storage.parts(key, id);
    const size = parts.reduce((sum, part) => sum + part.size, 0);
    if (size !== size_bytes) throw new ApiError(size > size_bytes ? 'PAYLOAD_TOO_LARGE' : 'NOT_FOUND');
    const etag = wholeEtag(parts);
    const known = stored.find(key);
    if (known) {
      await storage.abort(key, id);
      stored.removeUpload(id);
      // The same again: its sender never heard that it had arrived.
      if (known.etag !== etag) throw new ApiError('CONFLICT');
      return;
    }
    await storage.complete(key, id, parts);
    store.transaction(() => {
      stored.removeUpload(id);
      stored.add({ key, size_bytes, content_type, etag, arrived_at: new Date().toISOString(), upload_id: id });
      tellOfArrival(key);
    });
  };

  const running = new Map<string, Promise<void>>();
  /** One after the other for each object. */
  const inTurn = (key: string, work: () => Promise<void>): Promise<void> => {
    const turn = (running.get(key) ?? Promise.resolve()).catch(() => {}).then(work);
    running.set(key, turn);
    const end = () => void (running.get(key) === turn && running.delete(key));
    turn.then(end, end);
    return turn;
  };

  const addressOf = (key: string, expiresAt: number, origin: string) => {
    const object = stored.find(key);
    if (!object) throw new ApiError('NOT_FOUND');
    return storage.address(key, { contentType: object.content_type, expiresAt }, origin);
  };

  return {
    find: stored.find,

    /** For a storage that tells of it: a file of one part is complete with that. */
    partArrived: ({ key, uploadId }: PartPlace): Promise<void> =>
      inTurn(key, async () => {
        const upload = stored.findUpload(uploadId, key);
        if (upload && upload.size_bytes <= PART_BYTES) await finish(upload);
      }),

    planUpload: async (
      file: File,
      { sizeBytes, contentType }: { sizeBytes: number; contentType: string },
      origin: string,
    ): Promise<UploadPlan> => {
      const key = fileKey(file);
      const known = stored.find(key);
      if (known && known.size_bytes !== sizeBytes) throw new ApiError('CONFLICT');
      const uploadId = await storage.begin(key, contentType);
      stored.addUpload({
        id: uploadId,
        key,
        size_bytes: sizeBytes,
        content_type: contentType,
        begun_at: new Date().toISOString(),
      });
      const parts = await Promise.all(
        Array.from({ length: Math.ceil(sizeBytes / PART_BYTES) }, async (_, index) => {
          const size = Math.min(PART_BYTES, sizeBytes - index * PART_BYTES);
          const partNumber = index + 1;
          return { partNumber, url: await storage.partAddress({ key, uploadId, partNumber, size }, origin) };
        }),
      );
      const [first] = parts;
      if (first && parts.length === 1 && storage.tellsOfArrivals) return { mode: 'single', url: first.url };
      return { mode: 'multipart', uploadId, key, partSize: PART_BYTES, parts };
    },

    /** Also when it has been completed before: the answer may have been lost. */
    completeUpload: (file: File, uploadId: string): Promise<void> => {
      const key = fileKey(file);
      return inTurn(key, async () => {
        const upload = stored.findUpload(uploadId, key);
        if (upload) return finish(upload);
        if (stored.find(key)?.upload_id !== uploadId) throw new ApiError('NOT_FOUND');
      });
    },

    abortUpload: (file: File, uploadId: string): Promise<void> => {
      const key = fileKey(file);
      return inTurn(key, async () => {
        if (!stored.findUpload(uploadId, key)) return;
        await storage.abort(key, uploadId);
        stored.removeUpload(uploadId);
      });
    },

    signDownload: (file: File, origin: string): Promise<string> =>
      addressOf(fileKey(file), Math.floor(Date.now() / 1000) + 3600, origin),
    signImage: (file: File, _size: { width: number; quality: number }, origin: string): Promise<string> =>
      addressOf(fileKey(file), Math.floor(Date.now() / 1000) + 2 * 86_400, origin),
  };
};

export type Objects = ReturnType<typeof makeObjects>;
