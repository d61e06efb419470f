import { type TransferError, TransferErrorCode } from './vocabulary';

/** What errors of a full device have in their names or messages, in lower case. */
const FULL_DEVICE_WORDS = [
  'enospc',
  'no space left on device',
  'not enough space',
  'insufficient space',
  'disk full',
  'out of space',
  'ns_error_file_no_device_space',
  'quotaexceedederror',
  // What the database says. In browsers it learns no more of a refused write than that it failed.
  'database or disk is full',
  'disk i/o error',
];
const DOM_QUOTA_EXCEEDED = 22;
const APPLE_WRITE_OUT_OF_SPACE = 640;

const messageOf = (thrown: unknown): string => {
  const message = typeof thrown === 'string' ? thrown : (thrown as { message?: unknown } | null | undefined)?.message;
  return typeof message === 'string' ? message : '';
};

/** Whether an error means that the device is full, which each platform says in its own way. */
export const isStorageFullError = (thrown: unknown): boolean => {
  const { name = '', code } = Object(thrown) as { name?: unknown; code?: unknown };
  if (code === 'ENOSPC' || code === APPLE_WRITE_OUT_OF_SPACE) return true;
  if (name === 'DOMException' && code === DOM_QUOTA_EXCEEDED) return true;
  const text = `${name} ${messageOf(thrown)}`.toLowerCase();
  return FULL_DEVICE_WORDS.some((words) => text.includes(words));
};

export const classifyStorageError = (
  thrown: unknown,
  fallback: TransferErrorCode = TransferErrorCode.Unknown,
): TransferError => ({
  code: isStorageFullError(thrown) ? TransferErrorCode.DeviceStorageFull : fallback,
  message: messageOf(thrown) || String(thrown),
});
