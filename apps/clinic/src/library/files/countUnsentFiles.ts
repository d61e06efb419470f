import { openUserFiles } from '#/device/files';
import { manifestKey } from './manifestKey';
import { createNativeTransferRowStore } from './store/createNativeTransferRowStore';
import { TransferKind, TransferStatus } from './vocabulary';

/**
 * How many photos and papers of a user are on this device only. `refused` are files that were sent, but whose documents
 * the server has refused.
 */
export const countUnsentFiles = async (userId: string, refused: ReadonlySet<string> = new Set()): Promise<number> => {
  const files = openUserFiles(userId);
  try {
    const transfers = await createNativeTransferRowStore(files.transfers).getAll();
    const unsent = transfers.filter(
      ({ kind, status, fileId }) =>
        kind === TransferKind.Upload && (status !== TransferStatus.Succeeded || refused.has(fileId)),
    );
    const stats = await Promise.all(
      unsent.map(({ collection, fileId }) => files.attachments.stat(manifestKey(collection, fileId))),
    );
    // Empty files can't be uploaded, and have nothing to lose.
    return stats.filter((stat) => stat !== null && stat.size > 0).length;
  } finally {
    await files.close();
  }
};
