import { openUserFiles } from '../../device/files';
import { createNativeTransferRowStore } from './store/createNativeTransferRowStore';
import { TransferKind, TransferStatus } from './vocabulary';

/** How many photos and papers of a user are on this device only. */
export const countUnsentFiles = async (userId: string): Promise<number> => {
  const files = openUserFiles(userId);
  try {
    const transfers = await createNativeTransferRowStore(files.transfers).getAll();
    return transfers.filter(({ kind, status }) => kind === TransferKind.Upload && status !== TransferStatus.Succeeded)
      .length;
  } finally {
    await files.close();
  }
};
