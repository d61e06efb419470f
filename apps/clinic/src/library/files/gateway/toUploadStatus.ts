import { diedOfOutage } from '../diedOfOutage';
import { type TransferRecord, TransferStatus } from '../vocabulary';

/** The values of the column `upload_status`. */
export type UploadStatus = 'queued' | 'processing' | 'succeeded' | 'failed';

/**
 * The status of an upload for other devices. They see a paused upload as queued, unless it had failed before: nobody
 * should wait for that one. An upload that failed in an outage is queued, too, since it is retried.
 */
export const toUploadStatus = (transfer: Pick<TransferRecord, 'kind' | 'status' | 'errorCode'>): UploadStatus => {
  const { status, errorCode } = transfer;
  if (status === TransferStatus.Succeeded || status === TransferStatus.Processing) return status;
  const hasFailed = status === TransferStatus.Failed || (status === TransferStatus.Paused && errorCode !== null);
  return hasFailed && !diedOfOutage({ ...transfer, status: TransferStatus.Failed }) ? 'failed' : 'queued';
};
