import { diedOfOutage } from '../diedOfOutage';
import { type TransferRecord, TransferStatus } from '../vocabulary';

/** As `upload_status` stores it. */
export type UploadStatus = 'queued' | 'processing' | 'succeeded' | 'failed';

/**
 * What others see of an upload. To them, one that waits and one that rests are the same; but nobody is to wait for one
 * that was paused because it had failed.
 */
export const toUploadStatus = (transfer: Pick<TransferRecord, 'kind' | 'status' | 'errorCode'>): UploadStatus => {
  const { status, errorCode } = transfer;
  if (status === TransferStatus.Succeeded || status === TransferStatus.Processing) return status;
  const hasFailed = status === TransferStatus.Failed || (status === TransferStatus.Paused && errorCode !== null);
  return hasFailed && !diedOfOutage({ ...transfer, status: TransferStatus.Failed }) ? 'failed' : 'queued';
};
