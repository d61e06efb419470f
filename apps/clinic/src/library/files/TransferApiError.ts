import { refusalCode } from '../api/refusalCode';
import { classifyStorageError } from './classifyStorageError';
import { type TransferError, TransferErrorCode, type TransferReport } from './vocabulary';

/** Answers of the server that a retry wouldn't change. */
export const FINAL_REFUSALS = [
  'BAD_REQUEST',
  'UNAUTHORIZED',
  'FORBIDDEN',
  'CONFLICT',
  'PRECONDITION_FAILED',
  'UNPROCESSABLE_CONTENT',
];

/** A failed call about a file. Without a `code`, the server didn't answer. */
export class TransferApiError extends Error {
  readonly code: string | undefined;
  readonly retryable: boolean;

  constructor(failure: unknown, { silent, refusals }: { silent: string; refusals: readonly string[] }) {
    super(failure instanceof Error ? failure.message : silent, { cause: failure });
    this.code = refusalCode(failure);
    this.retryable = this.code === undefined || !refusals.includes(this.code);
  }
}

const CODES: Partial<Record<string, TransferErrorCode>> = {
  NOT_FOUND: TransferErrorCode.NotFound,
  FORBIDDEN: TransferErrorCode.Denied,
  UNAUTHORIZED: TransferErrorCode.Denied,
  // The server is in trouble itself, as with a full disk. That passes like an outage, and refuses nobody's file.
  INTERNAL_SERVER_ERROR: TransferErrorCode.Network,
  // The clinic is banned for now.
  SERVICE_UNAVAILABLE: TransferErrorCode.Network,
};

export const classifyApiError = (error: unknown, fallback: TransferErrorCode): TransferError => {
  if (!(error instanceof TransferApiError)) return classifyStorageError(error, fallback);
  return classifyStorageError(
    error,
    error.code === undefined ? TransferErrorCode.Network : (CODES[error.code] ?? fallback),
  );
};

/** The report of an attempt in which an error was thrown. */
export const reportThrown = (thrown: unknown, error: TransferError): TransferReport => ({
  outcome: thrown instanceof TransferApiError && !thrown.retryable ? 'failed' : 'retry',
  error,
});
