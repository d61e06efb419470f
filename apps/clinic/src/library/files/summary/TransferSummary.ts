import { isInFlight } from '../notifications/isInFlight';
import type { ListedTransfer } from '../vocabulary';
import { TransferKind, TransferStatus } from '../vocabulary';

/** All uploads, or all downloads. */
export type TransferKindSummary = {
  activeCount: number;
  /** Still to come by themselves, also after a failed attempt. */
  pendingCount: number;
  pausedCount: number;
  /** The whole direction is, and with it what is still to come. */
  paused: boolean;
  /** Given up. */
  failedCount: number;
  /** Those that run and those to come: the bytes and the fraction are theirs. */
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
  /** Those that people can do something about. */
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

/** A download can't succeed before its file has reached the server: `confirmed` holds those that have. */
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

/** Whether nobody would see a difference. */
export const isSameSummary = (one: TransferSummary, other: TransferSummary) =>
  visibleContent(one) === visibleContent(other);
