import { isInFlight } from '../notifications/isInFlight';
import { type ListedTransfer, TransferKind, TransferStatus } from '../vocabulary';

/** All uploads, or all downloads. */
export type TransferKindSummary = {
  activeCount: number;
  /** Transfers that will run by themselves, also after a failed attempt. */
  pendingCount: number;
  pausedCount: number;
  /** Whether the whole direction is paused, and with it the pending transfers. */
  paused: boolean;
  /** Transfers that were given up. */
  failedCount: number;
  /** Active and pending transfers. The bytes and the fraction below are theirs. */
  inFlightCount: number;
  totalBytes: number;
  transferredBytes: number;
  hasBytes: boolean;
  /** From 0 to 1. */
  fraction: number;
};

export type TransferSummary = {
  uploads: TransferKindSummary;
  downloads: TransferKindSummary;
  /** Transfers that were given up, and that people can retry. */
  failed: readonly ListedTransfer[];
  /** False until the transfers have been read. */
  ready: boolean;
};

const NONE: TransferKindSummary = {
  activeCount: 0,
  pendingCount: 0,
  pausedCount: 0,
  paused: false,
  failedCount: 0,
  inFlightCount: 0,
  totalBytes: 0,
  transferredBytes: 0,
  hasBytes: false,
  fraction: 0,
};

export const EMPTY_TRANSFER_SUMMARY: TransferSummary = { uploads: NONE, downloads: NONE, failed: [], ready: false };

export const isUnderWay = (transfer: ListedTransfer) =>
  isInFlight(transfer, transfer.kind) || (transfer.status === TransferStatus.Failed && !transfer.deadLettered);

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);

export const summarize = (
  transfers: readonly ListedTransfer[],
  kind: TransferKind,
  sizes: ReadonlyMap<string, number>,
  paused: boolean,
): TransferKindSummary => {
  const own = transfers.filter((transfer) => transfer.kind === kind);
  const inFlight = own.filter(isUnderWay);
  const activeCount = inFlight.filter(({ status }) => status === TransferStatus.Processing).length;
  const measured = inFlight.flatMap(({ fileId, progress }) => {
    const size = sizes.get(fileId);
    return size === undefined ? [] : { size, done: Math.min(size, Math.round(size * (progress ?? 0))) };
  });
  const totalBytes = sum(measured.map(({ size }) => size));
  const transferredBytes = sum(measured.map(({ done }) => done));
  const meanProgress = sum(inFlight.map(({ progress }) => progress ?? 0)) / (inFlight.length || 1);
  return {
    activeCount,
    pendingCount: inFlight.length - activeCount,
    pausedCount: own.filter(({ status }) => status === TransferStatus.Paused).length,
    paused,
    failedCount: own.filter(({ deadLettered }) => deadLettered).length,
    inFlightCount: inFlight.length,
    totalBytes,
    transferredBytes,
    hasBytes: totalBytes > 0,
    fraction: totalBytes > 0 ? transferredBytes / totalBytes : meanProgress,
  };
};

/** Leaves out downloads that can't succeed yet. `confirmed` has the ids of files that have reached the server. */
export const selectFailedTransfers = (transfers: readonly ListedTransfer[], confirmed: ReadonlySet<string>) =>
  transfers.filter(
    ({ deadLettered, kind, fileId }) => deadLettered && (kind === TransferKind.Upload || confirmed.has(fileId)),
  );

const visibleContent = ({ uploads, downloads, failed, ready }: TransferSummary) =>
  JSON.stringify([
    ready,
    [uploads, downloads].map((kind) => ({ ...kind, fraction: Math.round(kind.fraction * 100) })),
    failed.map(({ fileId, kind, error }) => JSON.stringify([fileId, kind, error])).sort(),
  ]);

/** Whether two summaries look the same on the screen. */
export const isSameSummary = (one: TransferSummary, other: TransferSummary) =>
  visibleContent(one) === visibleContent(other);
