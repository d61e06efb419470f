import { PATIENT_DOCUMENT_COLLECTION } from '@quorvelane/domain/fileCollections';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { openUserFiles } from '#/device/files';
import { createBuildRefusedDocumentsQuery } from '../data/upload/refusedChanges';
import { listUnfinishedUploads, type StoredFile } from './gateway/createFileGateway';
import { manifestKey } from './manifestKey';
import type { ShareableDocument } from './sharing/stageForSharing';
import { createNativeTransferRowStore } from './store/createNativeTransferRowStore';
import { listFetched } from './transferRules';
import { TransferKind, TransferStatus } from './vocabulary';

/** The photos and papers of a user that only this device has. */
export type FilesOnlyHere = {
  /** How many still have to arrive on the server. */
  unsent: number;
  /** Those that it has refused, and that the user has not dismissed. They will never arrive. */
  refused: readonly ShareableDocument[];
};

/** What the server doesn't have though it may have been sent: documents that it refused, and files that it lacks. */
export const findMissingOnServer = async (db: Kysely<ClinicDatabase>) => ({
  refused: await createBuildRefusedDocumentsQuery()(db).execute(),
  lacking: await listUnfinishedUploads(db),
});

type Missing = { refused: readonly ShareableDocument[]; lacking: readonly StoredFile[] };

export const findFilesOnlyHere = async (
  userId: string,
  { refused, lacking }: Missing = { refused: [], lacking: [] },
): Promise<FilesOnlyHere> => {
  const files = openUserFiles(userId);
  // Empty files can't be uploaded, and have nothing to lose.
  const onlyWithBytes = async <T extends { fileId: string; collection?: string }>(all: readonly T[]) => {
    const keys = all.map(({ fileId, collection = PATIENT_DOCUMENT_COLLECTION }) => manifestKey(collection, fileId));
    const stats = await Promise.all(keys.map((key) => files.attachments.stat(key)));
    return all.filter((_, index) => (stats[index]?.size ?? 0) > 0);
  };
  try {
    const willNeverArrive = new Set(refused.map(({ fileId }) => fileId));
    const transfers = await createNativeTransferRowStore(files.transfers).getAll();
    const uploads = transfers.filter(({ kind }) => kind === TransferKind.Upload);
    const ofOthers = listFetched(transfers);
    for (const { fileId } of uploads) ofOthers.delete(fileId);
    const unsent = [
      ...uploads.filter(({ status }) => status !== TransferStatus.Succeeded),
      ...lacking.filter(({ fileId }) => !ofOthers.has(fileId)),
    ].filter(({ fileId }) => !willNeverArrive.has(fileId));
    const once = [...new Map(unsent.map((file) => [file.fileId, file])).values()];
    // The transfer of a refused document is forgotten, but its bytes stay.
    return { unsent: (await onlyWithBytes(once)).length, refused: await onlyWithBytes(refused) };
  } finally {
    await files.close();
  }
};
