import { type TransferRecord, TransferStatus } from '#/library/files/vocabulary';

export type DownloadView = {
  /** Whether the download is running or queued. */
  active: boolean;
  /** From 0 to 1; null while it is unknown. */
  progress: number | null;
};

export const describeDownloadView = (record: TransferRecord | null): DownloadView => {
  const isActive = record?.status === TransferStatus.Processing || record?.status === TransferStatus.Queued;
  return isActive ? { active: true, progress: record.progress } : { active: false, progress: null };
};

/** Whether somebody wanted to keep the document on this device, and it is here. */
export const isKeptHere = (record: TransferRecord | null): boolean =>
  record?.pinned === true && record.status === TransferStatus.Succeeded;

const ARRIVING = 'جارٍ تحضير الملف…';

/** Tells people who wait for a document how far its download is. */
export const sayArriving = ({ progress }: DownloadView, formatPercent: (fraction: number) => string): string =>
  progress === null ? ARRIVING : `${ARRIVING} ${formatPercent(progress)}`;
