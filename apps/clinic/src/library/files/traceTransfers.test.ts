/*
 * Drives the tracer by hand: the listing returns whatever `transfer` holds at the moment, the
 * captured listener stands for a change, and the clock is fixed at 1000. The debug flag is stubbed
 * on, and the spied console shows which lines came out.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { makeTransfer } from './fixtures/makeTransfer';
import { traceTransfers } from './traceTransfers';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('writes each step of a transfer to the console once', async () => {
  vi.stubGlobal('__ATTACHMENTS_DEBUG__', true);
  vi.stubGlobal('__attachments', undefined);
  const trace = vi.spyOn(console, 'debug').mockImplementation(() => {});
  let changed = () => {};
  let transfer = makeTransfer({ fileId: '0123456789', status: 'processing', progress: 0.504 });
  const watch = (listener: () => void) => {
    changed = listener;
  };
  traceTransfers(
    async () => [transfer],
    watch,
    () => 1000,
  );
  // One resolved promise is enough of a wait: the trace awaits only the listing, so its lines are
  // written before this continues. `splice(0)` empties the calls for the next check.
  const tell = async () => {
    changed();
    await Promise.resolve();
    return trace.mock.calls.splice(0);
  };
  const running = '[att:transfer] patient_document/01234567 download: processing · 50% · try 0';
  expect(await tell()).toEqual([[running, { error: null, nextEligibleInMs: null }]]);
  expect(await tell()).toEqual([]);
  const failed = { status: 'failed', progress: null, numRetries: 8, errorCode: 'network', error: 'no answer' } as const;
  transfer = { ...transfer, ...failed, deadLettered: true, nextEligibleAt: 5000 };
  expect(await tell()).toEqual([
    [
      '[att:transfer] patient_document/01234567 download: failed · – · try 8 · dead · network',
      { error: 'no answer', nextEligibleInMs: 4000 },
    ],
  ]);
});
