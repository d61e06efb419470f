import {
  PARKED_FOREVER,
  type TransferError,
  TransferErrorCode,
  TransferKind,
  type TransferOutcome,
  type TransferRecord,
  type TransferReport,
  TransferStatus,
} from './vocabulary';

export type RetentionPolicy = {
  /** A transfer that fails so often is dead: only an explicit retry runs it again. */
  maxRetries: number;
  pinnedByDefault: boolean;
  backoffBaseMs: number;
  backoffMaxMs: number;
};

export const defaultRetention = (): RetentionPolicy => ({
  maxRetries: 3,
  pinnedByDefault: false,
  backoffBaseMs: 1000,
  backoffMaxMs: 300_000,
});

export const transferKey = (fileId: string, kind: TransferKind) => `${fileId}:${kind}`;

export const toTransferReport = (report: TransferReport) =>
  typeof report === 'string' ? { outcome: report, error: undefined } : report;

export const newTransfer = ({
  now,
  ...given
}: Pick<
  TransferRecord,
  'fileId' | 'collection' | 'kind' | 'urgency' | 'pinned' | 'isExplicitlyRequested' | 'sessionId'
> & { now: number }): TransferRecord => ({
  ...given,
  status: TransferStatus.Queued,
  progress: null,
  error: null,
  errorCode: null,
  numRetries: 0,
  nextEligibleAt: null,
  updatedAt: now,
});

export const markProcessing = (row: TransferRecord, now: number): TransferRecord => ({
  ...row,
  status: TransferStatus.Processing,
  updatedAt: now,
});

export const queueAgain = (now: number) => ({
  status: TransferStatus.Queued,
  progress: null,
  nextEligibleAt: null,
  updatedAt: now,
});

export const park = (status: 'paused' | 'skipped', now: number) => ({
  status,
  progress: null,
  nextEligibleAt: PARKED_FOREVER,
  updatedAt: now,
});

/** Whether a transfer rests until it is explicitly resumed. */
export const isParked = ({ status, nextEligibleAt }: TransferRecord) =>
  status === TransferStatus.Paused || (status === TransferStatus.Skipped && nextEligibleAt === PARKED_FOREVER);

export const isWanted = (row: TransferRecord) => row.status !== TransferStatus.Succeeded && !isParked(row);

export const isDead = ({ status, numRetries }: TransferRecord, { maxRetries }: RetentionPolicy) =>
  status === TransferStatus.Failed && numRetries >= maxRetries;

const WAITING: readonly TransferStatus[] = [TransferStatus.Queued, TransferStatus.Failed, TransferStatus.Skipped];

export const isEligible = (row: TransferRecord, now: number, policy: RetentionPolicy) =>
  WAITING.includes(row.status) && !isDead(row, policy) && (row.nextEligibleAt ?? now) <= now;

export const backoffMs = (count: number, { backoffBaseMs, backoffMaxMs }: RetentionPolicy) =>
  Math.min(backoffMaxMs, backoffBaseMs * 2 ** Math.max(0, count));

/**
 * The row after an attempt. `failed` does not end a transfer: it is tried again like `retry`, and differs in what
 * people see while it waits.
 */
export const reduceOutcome = (
  row: TransferRecord,
  outcome: TransferOutcome,
  { now, policy, error }: { now: number; policy: RetentionPolicy; error?: TransferError | null },
): TransferRecord => {
  if (outcome === 'success') {
    return {
      ...row,
      status: TransferStatus.Succeeded,
      progress: 1,
      error: null,
      errorCode: null,
      nextEligibleAt: null,
      updatedAt: now,
    };
  }
  // Tried again soon, the same megabytes would be sent in vain.
  const numRetries = error?.code === TransferErrorCode.Blocked ? policy.maxRetries : row.numRetries + 1;
  const next = {
    ...row,
    progress: null,
    error: error?.message ?? null,
    errorCode: error?.code ?? null,
    numRetries,
    nextEligibleAt: now + backoffMs(numRetries, policy),
    updatedAt: now,
  };
  if (outcome === 'failed' || numRetries >= policy.maxRetries) {
    return {
      ...next,
      status: TransferStatus.Failed,
      error: next.error ?? (outcome === 'skip' ? row.error : null),
      errorCode: next.errorCode ?? 'unknown',
    };
  }
  return outcome === 'skip'
    ? { ...next, status: TransferStatus.Skipped, error: null, errorCode: null }
    : { ...next, status: TransferStatus.Queued };
};

/**
 * The files whose copies came from the server. All others were added on this device, also those of which it knows
 * nothing more: in browsers, a power cut may take what was noted in the last minute, but no photo.
 */
export const listFetched = (transfers: readonly TransferRecord[]): Set<string> =>
  new Set(
    transfers
      .filter(({ kind, status }) => kind === TransferKind.Download && status === TransferStatus.Succeeded)
      .map(({ fileId }) => fileId),
  );
