import { type FileCall, fileCall, type Procedure } from '../fileCall';
import { FINAL_REFUSALS, TransferApiError } from '../TransferApiError';

export class DownloadApiError extends TransferApiError {
  override name = 'DownloadApiError';

  constructor(failure: unknown) {
    super(failure, { silent: 'Download API error', refusals: FINAL_REFUSALS });
  }
}

type Sign = { fileId: string };
type Signed = { url: string };

export type DownloadsApi = { sign: FileCall<Sign, Signed> };

export const createTrpcDownloadsApi = ({
  downloads,
}: {
  downloads: { sign: Procedure<Sign, Signed> };
}): DownloadsApi => ({ sign: fileCall('downloads-api', downloads.sign, DownloadApiError) });
