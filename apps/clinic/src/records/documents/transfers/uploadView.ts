/*
 * Decides what a cell shows for an upload. `describeUploadView` merges this device's transfer with
 * the status stored in the document into one view, `uploadActionFor` derives the action from that
 * view's status, and `uploadTooltip` words both. The functions are pure: the caller passes the
 * time and whether the upload is local, and should derive `isLocal` from the same transfer as the
 * view.
 */
import { diedOfOutage } from '#/library/files/diedOfOutage';
import { type TransferRecord, TransferStatus } from '#/library/files/vocabulary';

export type UploadViewStatus = 'pending' | 'uploading' | 'retrying' | 'paused' | 'succeeded' | 'failed';

/** What an upload looks like on the screen. */
export type UploadView = {
  status: UploadViewStatus;
  /** From 0 to 1; null while it is unknown. */
  progress: number | null;
};

export type UploadAction = 'pause' | 'resume' | 'retry' | 'none';

export const UPLOAD_ACTION_LABEL: Record<Exclude<UploadAction, 'none'>, string> = {
  pause: 'إيقاف الرفع مؤقتًا',
  resume: 'استئناف الرفع',
  retry: 'إعادة محاولة الرفع',
};

type UploadSource = {
  /** The upload's transfer on this device; null when another device uploads the file. */
  engineState: TransferRecord | null;
  /** `upload_status` of the document: what other devices see of the upload. */
  coarseStatus: string | null;
  /**
   * Only used without a transfer on this device, and not once the upload has succeeded.
   */
  coarseProgress: number | null;
  /** Milliseconds since the epoch. */
  now: number;
};

/**
 * Statuses that are missing here, `queued` and null among them, fall back to `pending`.
 */
const STATUS_ELSEWHERE: Record<string, UploadViewStatus> = { processing: 'uploading', failed: 'failed' };

export const describeUploadView = ({ engineState, coarseStatus, coarseProgress, now }: UploadSource): UploadView => {
  // The own transfer wins whenever there is one, even if the document's status says something
  // else.
  const status = engineState ? engineState.status : coarseStatus;
  // Comes first because it holds for both sources, and sets the progress to 1 even if the last one
  // reported was lower or null.
  if (status === TransferStatus.Succeeded) return { status: 'succeeded', progress: 1 };
  if (!engineState) return { status: STATUS_ELSEWHERE[status ?? ''] ?? 'pending', progress: coarseProgress };
  const { progress, numRetries, nextEligibleAt } = engineState;
  switch (engineState.status) {
    case TransferStatus.Processing:
      return { status: 'uploading', progress };
    case TransferStatus.Paused:
      return { status: 'paused', progress };
    case TransferStatus.Failed:
      // A failure that `diedOfOutage` recognizes, such as the error code `network`, is shown as a
      // coming retry, so the user isn't asked to act.
      return { status: diedOfOutage(engineState) ? 'retrying' : 'failed', progress };
    case TransferStatus.Skipped:
      return { status: 'pending', progress: null };
    default:
      // Queued transfers end here. With 2 retries and a next attempt 1 ms from now it is
      // `retrying`; once that time is reached, or if none is set, it is `pending`.
      return { status: numRetries > 0 && (nextEligibleAt ?? 0) > now ? 'retrying' : 'pending', progress };
  }
};

export const isUploadInFlight = (status: UploadViewStatus): boolean =>
  status === 'uploading' || status === 'retrying' || status === 'pending';

/** Actions are only for the device that uploads the file (`isLocal`): others lack its bytes, and would only disturb. */
export const uploadActionFor = (status: UploadViewStatus, isLocal: boolean): UploadAction => {
  if (!isLocal || status === 'succeeded') return 'none';
  if (status === 'paused') return 'resume';
  // What is left besides `failed` is `pending`, `uploading` and `retrying`, the same three that
  // `isUploadInFlight` accepts; all of them can be paused.
  return status === 'failed' ? 'retry' : 'pause';
};

export const uploadTooltip = (
  { status, progress }: UploadView,
  action: UploadAction,
  isLocal: boolean,
): string | undefined => {
  switch (status) {
    case 'pending':
      return isLocal ? 'بانتظار رفع الملف' : 'بانتظار رفع الملف من جهاز آخر';
    case 'uploading': {
      if (!isLocal) return 'يجري رفع الملف من جهاز آخر';
      if (action !== 'pause') return 'يجري رفع الملف';
      // A progress of 0.426 gives " (43%)". Null leaves the percentage out, whereas 0 is a known
      // progress and gives " (0%)".
      const percentage = progress === null ? '' : ` (${Math.round(progress * 100)}%)`;
      return `يجري رفع الملف${percentage} — اضغط للإيقاف المؤقت`;
    }
    case 'retrying':
      return 'سيُعاد رفع الملف قريبًا';
    case 'paused':
      return 'الرفع متوقّف مؤقتًا — اضغط للاستئناف';
    case 'succeeded':
      return 'تم رفع الملف';
    case 'failed':
      // The action tells the two cases apart: `retry` is only offered on the uploading device, so
      // otherwise the failure happened elsewhere.
      return action === 'retry' ? 'إعادة المحاولة' : 'تعذّر رفع الملف من جهاز آخر';
  }
};
