/*
 * Drives the bridge with a stubbed engine and stubbed system tasks, and follows two uploads from
 * start to finish. The test swaps the list of transfers and then calls the listener that the
 * bridge has registered. The bridge reads the list asynchronously, so the expectations are
 * awaited.
 */
import { expect, it, vi } from 'vitest';
import { makeTransfer } from '../fixtures/makeTransfer';
import type { ListedTransfer } from '../vocabulary';
import { createTransferFeedbackBridge } from './createTransferFeedbackBridge';

it('shows simultaneous transfers as one task, and ends it with their outcome', async () => {
  let transfers: ListedTransfer[] = [];
  let announce = () => {};
  const start = vi.fn(async () => 'task');
  const update = vi.fn();
  const finish = vi.fn();
  const bridge = createTransferFeedbackBridge(
    {
      listTransfers: async () => transfers,
      watch: (listener) => {
        announce = listener;
        return () => {};
      },
    },
    { isSupported: () => true, start, update, finish, addExpiredListener: () => () => {} },
  );
  await bridge.start();
  const uploading = (fileId: string, progress: number) =>
    makeTransfer({ fileId, kind: 'upload', status: 'processing', progress });

  transfers = [uploading('a', 0.5)];
  announce();
  await vi.waitFor(() => expect(update).toHaveBeenCalledWith('task', { fraction: 0.5, subtitle: 'جارٍ رفع ملف واحد' }));
  transfers = [uploading('b', 0)];
  announce();
  // File a has left the list and counts as done, while b is still at zero: (1 + 0) / 2 = 0.5. The
  // total is two because a stays in the batch.
  await vi.waitFor(() => expect(update).toHaveBeenCalledWith('task', { fraction: 0.5, subtitle: 'جارٍ رفع ملفين' }));
  transfers = [];
  announce();
  const message = { title: 'رفع الملفات', body: 'تم رفع ملفين', success: true };
  await vi.waitFor(() => expect(finish).toHaveBeenCalledExactlyOnceWith('task', message));
  expect(start).toHaveBeenCalledOnce();
});
