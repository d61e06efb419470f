/*
 * Covers the way from a list of transfers to the words people read: the counting of files, the
 * summary of downloads, the view of a batch and the message at its end. The functions are called
 * directly with made-up transfers, so no engine or system task is involved.
 */
import { expect, it } from 'vitest';
import { makeTransfer } from '../fixtures/makeTransfer';
import { PARKED_FOREVER } from '../vocabulary';
import { completionMessage } from './completionMessage';
import { downloadingFilesText } from './fileCountTexts';
import { summarizeDownloads } from './summarizeDownloads';
import { extendBatch, viewBatch } from './viewBatch';

// The form goes by the whole number and not by its last two digits: 103 is worded like 11, not
// like 3. Zero takes the same form as 3 to 10.
it.each([
  [0, '0 ملفات'],
  [1, 'ملف واحد'],
  [2, 'ملفين'],
  [3, '3 ملفات'],
  [10, '10 ملفات'],
  [11, '11 ملفاً'],
  [103, '103 ملفاً'],
])('counts %i files in words', (count, text) => {
  expect(downloadingFilesText(count)).toBe(`جارٍ تنزيل ${text}`);
});

it('sums up the downloads that are running or will run by themselves, but not those that were cancelled', () => {
  const parked = { status: 'skipped', nextEligibleAt: PARKED_FOREVER } as const;
  expect(summarizeDownloads([makeTransfer()])).toEqual({ count: 1, percent: null });
  // Three count: the running one, the one that waits for another device's upload, and the skipped
  // one that becomes eligible at 5000. Only the first has progress, hence 50 percent. A transfer
  // parked without that error code is taken as cancelled.
  expect(
    summarizeDownloads([
      makeTransfer({ status: 'processing', progress: 0.5 }),
      makeTransfer({ ...parked, errorCode: 'awaiting_upload' }),
      makeTransfer({ status: 'skipped', nextEligibleAt: 5000 }),
      makeTransfer(parked),
      makeTransfer({ status: 'paused' }),
      makeTransfer({ status: 'queued', deadLettered: true }),
      makeTransfer({ kind: 'upload', status: 'processing', progress: 1 }),
    ]),
  ).toEqual({ count: 3, percent: 50 });
});

it('follows a batch until each of its files has ended, and then says how', () => {
  const running = ['a', 'b', 'c'].map((fileId) => makeTransfer({ fileId }));
  const batch = extendBatch(new Set(), running, 'download');
  const ending = [
    makeTransfer({ fileId: 'b', status: 'failed' }),
    makeTransfer({ fileId: 'c', status: 'processing', progress: 0.5 }),
  ];
  const view = viewBatch(batch, ending, 'download');
  // File a is missing from the list and counts as 1, the failed b counts as 1 too, and c adds its
  // 0.5, which makes 2.5 of 3.
  expect(view).toEqual({ total: 3, remaining: 1, failed: 1, paused: 0, fraction: 2.5 / 3 });
  expect(completionMessage('download', view)).toBeNull();
  // With c gone as well, nothing remains and the message is due. One failure among three files is
  // enough to make the message about the failure alone.
  expect(completionMessage('download', viewBatch(batch, ending.slice(0, 1), 'download'))).toEqual({
    title: 'تنزيل الملفات',
    body: 'تعذّر تنزيل ملف واحد. افتح التطبيق لإعادة المحاولة.',
    success: false,
  });
});

// Paused files are left out of the count and rule out success: 4 with 1 paused tell of 3 uploaded
// files. If no file has ended, because all are paused or there are none, there is no message.
it.each([
  [4, 1, { title: 'رفع الملفات', body: 'تم رفع 3 ملفات', success: false }],
  [2, 0, { title: 'رفع الملفات', body: 'تم رفع ملفين', success: true }],
  [2, 2, null],
  [0, 0, null],
])('tells how %i uploads have ended, of which %i are paused', (total, paused, message) => {
  expect(completionMessage('upload', { total, paused, remaining: 0, failed: 0, fraction: 1 })).toEqual(message);
});
