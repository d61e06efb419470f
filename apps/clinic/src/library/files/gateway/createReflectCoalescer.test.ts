/*
 * Drives the coalescer with fake timers and a `write` that notes its calls in `written`, so the
 * tests see what is written and in which order. A status is submitted, then the clock is advanced
 * or `flush` called; final statuses need neither.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createReflectCoalescer, type UploadIntent } from './createReflectCoalescer';

const intent = (status: UploadIntent['status'], numRetries = 0): UploadIntent => ({ status, error: null, numRetries });

const written: string[] = [];
const write = vi.fn(async (fileId: string, { status, numRetries }: UploadIntent) => {
  written.push(`${fileId} ${status} ${numRetries}`);
});
const open = () => createReflectCoalescer({ delayMs: 1000, write });

beforeEach(() => {
  vi.useFakeTimers();
  written.length = 0;
});
afterEach(() => void vi.useRealTimers());

it('writes the last status `delayMs` after the first one, however many follow', async () => {
  const uploads = open();
  await uploads.submit('a', intent('queued'));
  await vi.advanceTimersByTimeAsync(900);
  await uploads.submit('a', intent('processing'));
  await uploads.submit('b', intent('queued', 1));
  expect(uploads.pendingCount).toBe(2);
  // The timer began with the first status at 0 ms and isn't restarted, so it fires now for both
  // files: `b` has waited only 100 ms.
  await vi.advanceTimersByTimeAsync(100);
  expect(written).toEqual(['a processing 0', 'b queued 1']);
  await vi.advanceTimersByTimeAsync(5000);
  expect(written).toHaveLength(2);
});

it('writes a final status at once, and drops the waiting one', async () => {
  const uploads = open();
  await uploads.submit('a', intent('processing'));
  await uploads.submit('a', intent('succeeded'));
  // The timer still fires, but finds nothing waiting.
  await vi.advanceTimersByTimeAsync(1000);
  expect(written).toEqual(['a succeeded 0']);
});

it('drops a waiting status when the last written one holds again', async () => {
  const uploads = open();
  await uploads.submit('a', intent('failed', 1));
  await uploads.submit('a', intent('processing', 1));
  // Equals the status handed over first, so the waiting `processing` goes and the flush writes
  // nothing.
  await uploads.submit('a', intent('failed', 1));
  await uploads.flush();
  expect(written).toEqual(['a failed 1']);
});

it('writes a final status only after the write before it has ended', async () => {
  let finish = () => {};
  write.mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => {
      finish = resolve;
    });
    written.push('a processing');
  });
  const uploads = open();
  await uploads.submit('a', intent('processing'));
  const flushed = uploads.flush();
  const ended = uploads.submit('a', intent('succeeded'));
  // Gives the final write a chance to overtake while the first one hangs; it mustn't, as both take
  // turns.
  await vi.advanceTimersByTimeAsync(0);
  finish();
  await Promise.all([flushed, ended]);
  expect(written).toEqual(['a processing', 'a succeeded 0']);
});

it('writes a status again whose first write has failed', async () => {
  write.mockRejectedValueOnce(new Error('locked'));
  const onError = vi.fn();
  const uploads = createReflectCoalescer({ delayMs: 1000, write, onError });
  await uploads.submit('a', intent('succeeded'));
  expect(onError).toHaveBeenCalledWith(new Error('locked'));
  // The failed write was forgotten, or this equal status would be skipped as known.
  await uploads.submit('a', intent('succeeded'));
  expect(written).toEqual(['a succeeded 0']);
});
