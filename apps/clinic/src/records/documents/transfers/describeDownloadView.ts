import { type TransferRecord, TransferStatus } from '#/library/files/vocabulary';

export type DownloadView = {
  /** It runs, or waits for its turn. */
  active: boolean;
  /** From 0 to 1; null when nobody knows. */
  progress: number | null;
};

export const describeDownloadView = (record: TransferRecord | null): DownloadView => {
  const isActive = record?.status === TransferStatus.Processing || record?.status === TransferStatus.Queued;
  return isActive ? { active: true, progress: record.progress } : { active: false, progress: null };
};

const ARRIVING = 'جارٍ تحضير الملف…';

/** For whoever waits to see the document. */
export const sayArriving = ({ progress }: DownloadView, formatPercent: (fraction: number) => string): string =>
  progress === null ? ARRIVING : `${ARRIVING} ${formatPercent(progress)}`;
