/*
 * Reduces a list of transfers to the number of downloads in flight and their average progress.
 */
import { type ListedTransfer, TransferKind } from '../vocabulary';
import { isInFlight } from './isInFlight';

/** `percent` is null until a download reports progress. */
export type DownloadSummary = { count: number; percent: number | null };

export const summarizeDownloads = (transfers: readonly ListedTransfer[]): DownloadSummary => {
  const running = transfers.filter((transfer) => isInFlight(transfer, TransferKind.Download));
  // An empty array makes `flatMap` drop the downloads without progress, while a progress of 0 is
  // kept. The average covers only those that report: 0.5 and two unknown give 50, not 17.
  const known = running.flatMap(({ progress }) => progress ?? []);
  const sum = known.reduce((total, progress) => total + progress, 0);
  return { count: running.length, percent: known.length ? Math.round((sum / known.length) * 100) : null };
};
