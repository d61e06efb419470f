/*
 * Turns the counts of a batch into the title and text that announce its end. `TEXTS` gives the
 * wording for uploads or downloads; failures then take precedence over what was done.
 */
import { TransferKind } from '../vocabulary';
import {
  downloadedFilesText,
  downloadFailedFilesText,
  uploadedFilesText,
  uploadFailedFilesText,
} from './fileCountTexts';
import type { BatchView } from './viewBatch';

export const DOWNLOAD_TITLE = 'تنزيل الملفات';
export const UPLOAD_TITLE = 'رفع الملفات';

export type CompletionMessage = { title: string; body: string; success: boolean };

const TEXTS = {
  [TransferKind.Upload]: { title: UPLOAD_TITLE, done: uploadedFilesText, failed: uploadFailedFilesText },
  [TransferKind.Download]: { title: DOWNLOAD_TITLE, done: downloadedFilesText, failed: downloadFailedFilesText },
};

/** Says how a batch has ended; null while it is running, and if nothing was transferred. */
export const completionMessage = (
  kind: TransferKind,
  { total, remaining, failed, paused }: BatchView,
): CompletionMessage | null => {
  const { title, ...texts } = TEXTS[kind];
  if (total === 0 || remaining > 0) return null;
  if (failed > 0) return { title, body: `${texts.failed(failed)}. افتح التطبيق لإعادة المحاولة.`, success: false };
  // With 5 files, none failed and 2 paused, 3 are done: the message counts those 3, but isn't a
  // success. If all were paused, there is no message.
  const done = total - paused;
  return done > 0 ? { title, body: texts.done(done), success: paused === 0 } : null;
};
