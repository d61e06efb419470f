import { TransferStatus } from '../vocabulary';

/** As `upload_status` stores it. */
export type UploadStatus = 'queued' | 'processing' | 'succeeded' | 'failed';

/** Others see no difference between an upload that waits, rests or was put aside. */
export const toUploadStatus = (status: TransferStatus): UploadStatus =>
  status === TransferStatus.Succeeded || status === TransferStatus.Processing || status === TransferStatus.Failed
    ? status
    : 'queued';
