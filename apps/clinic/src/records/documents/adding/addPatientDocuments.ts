import { PATIENT_DOCUMENT_COLLECTION } from '@quorvelane/domain/fileCollections';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { EncodedPicture } from '#/device/images';
import { isStorageFullError } from '#/library/files/classifyStorageError';
import type { DocumentsEngine } from '#/library/files/createDocumentsEngine';
import { createLogger } from '#/library/logging/createLogger';
import { createId } from '#/utils/createId';
import { insertPatientDocuments } from '../insertPatientDocuments';
import { forgetFilesBeingAdded, noteFilesBeingAdded } from './filesBeingAdded';
import type { UploadedFile, UploadRejection } from './UploadedFile';

const logger = createLogger('AddDocuments');

/**
 * How many files are added at once. Few, since a decoded photo takes up to 200 MB: one after the other, unless the
 * device is known to have more than 3 GB.
 */
const atOnceWith = (memoryBytes?: number | null) => (Number(memoryBytes) > 3 * 2 ** 30 ? 3 : 1);

export type AddingDevice = {
  db: Kysely<ClinicDatabase>;
  memoryBytes?: number | null;
  ensureDocuments: () => Promise<Pick<DocumentsEngine, 'stageUpload' | 'enqueueUpload' | 'forgetFiles'>>;
  getSessionId: () => Promise<string>;
  /** Resolves to null where the device can't decode the picture. */
  makeThumbnail: (added: FileToAdd) => Promise<Omit<EncodedPicture, 'uri'> | null>;
  readTakenAt: (file: UploadedFile) => Promise<string | null>;
};

type Place = { organizationId: string; patientId: string; treatmentId: string | null };
/** `id` is that of the document that the file becomes. */
export type FileToAdd = { id: string; file: UploadedFile };

const thumbnailColumns = (picture: Omit<EncodedPicture, 'uri'> | null) =>
  picture
    ? {
        thumbnail_generation_status: 'succeeded' as const,
        thumbnail_base64: picture.base64,
        thumbnail_mime_type: picture.mimeType,
        thumbnail_width: picture.width,
        thumbnail_height: picture.height,
      }
    : { thumbnail_generation_status: 'failed' as const };

/**
 * Adds files to a patient, a few at a time. Each becomes a document as soon as this device holds its bytes, so that an
 * interruption loses only those that were not copied yet: their names stay, under `addingId`. Resolves to the files that
 * could not be stored.
 */
export const addPatientDocuments = async (
  { db, memoryBytes, ensureDocuments, getSessionId, makeThumbnail, readTakenAt }: AddingDevice,
  files: readonly FileToAdd[],
  { addingId, ...place }: Place & { addingId: string },
  onSettled: (added: FileToAdd, isAdded: boolean) => void,
): Promise<UploadRejection[]> => {
  const startedAt = Date.now();
  const rejected: UploadRejection[] = [];
  // Nothing waits for this: the database does one after the other.
  const noted = files.map(({ id, file }) => ({ id, name: file.name }));
  noteFilesBeingAdded(db, noted, { addingId, patientId: place.patientId }).catch((error) =>
    logger.warn('After an interruption, nobody would hear of the missing files', error),
  );

  const add = async ({ id, file }: FileToAdd, order: number) => {
    const documents = await ensureDocuments();
    const fileId = createId();
    try {
      const [thumbnail, taken_at] = await Promise.all([
        file.type === 'image' ? makeThumbnail({ id, file }) : null,
        readTakenAt(file),
        documents.stageUpload(fileId, file.uri, PATIENT_DOCUMENT_COLLECTION),
      ]);
      const { name, mimeType, size } = file;
      // Each further file is a millisecond older. Lists show the latest first: the pages of a letter stay in order.
      const createdAt = new Date(startedAt - order).toISOString();
      const prepared = { id, fileId, name, mimeType, size, createdAt, taken_at, ...thumbnailColumns(thumbnail) };
      await insertPatientDocuments(db, { ...place, files: [prepared], sessionId: await getSessionId() });
    } catch (error) {
      // Without a document, nobody would ever find the bytes.
      await documents.forgetFiles([fileId]).catch(() => {});
      throw error;
    }
    // If this fails, the engine finds the file later by its row, which says that it is still to be uploaded.
    documents.enqueueUpload(fileId).catch((error) => logger.warn('A document will be sent later', error));
  };

  const waiting = files.entries();
  const work = async () => {
    for (const [order, next] of waiting) {
      let isAdded = true;
      try {
        await add(next, order);
      } catch (error) {
        logger.warn('A file could not be added', error);
        isAdded = false;
        const reason = isStorageFullError(error) ? 'device_storage_full' : 'stage_failed';
        rejected.push({ name: next.file.name, reason });
      }
      next.file.letGo();
      onSettled(next, isAdded);
    }
  };
  await Promise.all(Array.from({ length: atOnceWith(memoryBytes) }, work));
  if (rejected.length > 0) {
    const ids = files.map(({ id }) => id);
    await forgetFilesBeingAdded(db, ids).catch((error) => logger.warn('Files will be named again', error));
  }
  return rejected;
};
