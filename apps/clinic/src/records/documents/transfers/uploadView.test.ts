/*
 * Checks the whole chain that a cell uses: state to view, view to action, and both to a tooltip.
 * The first table covers transfers of this device, the second uploads that are known only by the
 * status in the document.
 */
import { expect, it } from 'vitest';
import { makeTransfer } from '#/library/files/fixtures/makeTransfer';
import { describeUploadView, uploadActionFor, uploadTooltip } from './uploadView';

/**
 * A fixed clock, so that the retry time can be tested exactly at its boundary: `NOW + 1` is still
 * retrying, while `NOW` is already pending.
 */
const NOW = 1_000_000;

/** The status that a cell shows for an upload, the action that it offers, and its tooltip. */
const show = (engineState: Parameters<typeof describeUploadView>[0]['engineState'], coarseStatus: string | null) => {
  const view = describeUploadView({ engineState, coarseStatus, coarseProgress: null, now: NOW });
  // Derived in the same way as the view's source: a transfer on this device means that the upload
  // is local.
  const isLocal = engineState !== null;
  const action = uploadActionFor(view.status, isLocal);
  return [view.status, action, uploadTooltip(view, action, isLocal)];
};

it.each([
  [{ status: 'queued' }, 'pending', 'pause', 'بانتظار رفع الملف'],
  [{ status: 'queued', numRetries: 2, nextEligibleAt: NOW + 1 }, 'retrying', 'pause', 'سيُعاد رفع الملف قريبًا'],
  [{ status: 'queued', numRetries: 2, nextEligibleAt: NOW }, 'pending', 'pause', 'بانتظار رفع الملف'],
  [{ status: 'skipped', progress: 0.5 }, 'pending', 'pause', 'بانتظار رفع الملف'],
  [{ status: 'processing' }, 'uploading', 'pause', 'يجري رفع الملف — اضغط للإيقاف المؤقت'],
  [{ status: 'processing', progress: 0.426 }, 'uploading', 'pause', 'يجري رفع الملف (43%) — اضغط للإيقاف المؤقت'],
  [{ status: 'paused' }, 'paused', 'resume', 'الرفع متوقّف مؤقتًا — اضغط للاستئناف'],
  [{ status: 'failed', errorCode: 'too_large' }, 'failed', 'retry', 'إعادة المحاولة'],
  [{ status: 'failed', errorCode: 'network' }, 'retrying', 'pause', 'سيُعاد رفع الملف قريبًا'],
  [{ status: 'succeeded' }, 'succeeded', 'none', 'تم رفع الملف'],
] as const)('describes an upload of this device, and offers an action: %o', (transfer, ...shown) => {
  // The coarse status is `processing` in every row, yet most rows expect something else: the
  // transfer of this device takes precedence.
  expect(show(makeTransfer({ kind: 'upload', ...transfer }), 'processing')).toEqual(shown);
});

// An unknown status (null) reads like `queued`. The action is `none` throughout, even after a
// failure.
it.each([
  ['queued', 'pending', 'بانتظار رفع الملف من جهاز آخر'],
  [null, 'pending', 'بانتظار رفع الملف من جهاز آخر'],
  ['processing', 'uploading', 'يجري رفع الملف من جهاز آخر'],
  ['failed', 'failed', 'تعذّر رفع الملف من جهاز آخر'],
  ['succeeded', 'succeeded', 'تم رفع الملف'],
])('offers nothing for an upload of another device, which is "%s"', (coarseStatus, status, tooltip) => {
  expect(show(null, coarseStatus)).toEqual([status, 'none', tooltip]);
});
