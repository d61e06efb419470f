import { openUserFiles } from '#/device/files';
import { manifestKey } from './manifestKey';
import { createNativeTransferRowStore } from './store/createNativeTransferRowStore';
import { TransferKind, TransferStatus } from './vocabulary';

/**
 * How many photos and papers of a user are on this device only. `missing` are files that the server doesn't have,
 * though they may have been sent.
 */
export const countUnsentFiles = async (userId: string, missing: ReadonlySet<string> = new Set()): Promise<number> => {
  const files = openUserFiles(userId);
  try {
    const transfers = await createNativeTransferRowStore(files.transfers).getAll();
    const unsent = transfers.filter(
      ({ kind, status, fileId }) =>
        kind === TransferKind.Upload && (status !== TransferStatus.Succeeded || missing.has(fileId)),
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
