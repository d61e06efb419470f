/*
 * Gives failures of the uploads API an error class of their own, in which a too large file counts
 * among the refusals. When classified, that refusal replaces the caller's fallback with its own
 * code.
 */
import { classifyApiError, FINAL_REFUSALS, TransferApiError } from '../TransferApiError';
import { type TransferError, TransferErrorCode } from '../vocabulary';

const TOO_LARGE = 'PAYLOAD_TOO_LARGE';

export class UploadApiError extends TransferApiError {
  override name = 'UploadApiError';

  constructor(failure: unknown) {
    super(failure, { silent: 'Upload API error', refusals: [...FINAL_REFUSALS, TOO_LARGE] });
  }
}

export const classifyUploadError = (error: unknown, fallback: TransferErrorCode): TransferError =>
  classifyApiError(
    error,
    error instanceof UploadApiError && error.code === TOO_LARGE ? TransferErrorCode.TooLarge : fallback,
  );
