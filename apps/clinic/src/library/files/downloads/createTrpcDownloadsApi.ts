/*
 * Wraps the server's procedure for signing download URLs in a deadline and in the shared handling
 * of calls about files. Failures leave it as `DownloadApiError`, and a file without an
 * organization is signed without naming one.
 */
import { withDeadline } from '#/library/session/deadlines';
import { type FileCall, fileCall, type Procedure } from '../fileCall';
import { FINAL_REFUSALS, TransferApiError } from '../TransferApiError';

export class DownloadApiError extends TransferApiError {
  override name = 'DownloadApiError';

  constructor(failure: unknown) {
    super(failure, { silent: 'Download API error', refusals: FINAL_REFUSALS });
  }
}

/** Short, since somebody may wait to see the file, and signing a URL takes the server no time. */
const SIGNING_LIMIT_MS = 15_000;

type Sign = { fileId: string };
type Signed = { url: string };

export type DownloadsApi = { sign: FileCall<Sign, Signed> };

export const createTrpcDownloadsApi = ({
  downloads,
}: {
  downloads: { sign: Procedure<Sign, Signed> };
}): DownloadsApi => {
  // The deadline lies inside `fileCall`, so an error that it throws is wrapped like one of the
  // server.
  const sign: Procedure<Sign, Signed> = {
    mutate: (...call) => withDeadline(downloads.sign.mutate(...call), SIGNING_LIMIT_MS, 'downloads.sign'),
  };
  return { sign: fileCall('downloads-api', sign, DownloadApiError) };
};
