import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createReflectCoalescer, type UploadIntent } from './createReflectCoalescer';

const said = (status: UploadIntent['status'], numRetries = 0): UploadIntent => ({ status, error: null, numRetries });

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

it('closes a window after its first news, however much follows', async () => {
  const uploads = open();
  await uploads.submit('a', said('queued'));
  await vi.advanceTimersByTimeAsync(900);
  await uploads.submit('a', said('processing'));
  await uploads.submit('b', said('queued', 1));
  expect(uploads.pendingCount).toBe(2);
  await vi.advanceTimersByTimeAsync(100);
  expect(written).toEqual(['a processing 0', 'b queued 1']);
  await vi.advanceTimersByTimeAsync(5000);
  expect(written).toHaveLength(2);
});

it('writes an end at once, and drops what waited', async () => {
  const uploads = open();
  await uploads.submit('a', said('processing'));
  await uploads.submit('a', said('succeeded'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(written).toEqual(['a succeeded 0']);
});

it('drops what waited when things are again as last written', async () => {
  const uploads = open();
  await uploads.submit('a', said('failed', 1));
  await uploads.submit('a', said('processing', 1));
  await uploads.submit('a', said('failed', 1));
  await uploads.flush();
  expect(written).toEqual(['a failed 1']);
});

it('lets an end wait for the write before it', async () => {
  let finish = () => {};
  write.mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => {
      finish = resolve;
    });
    written.push('a processing');
  });
  const uploads = open();
  await uploads.submit('a', said('processing'));
  const flushed = uploads.flush();
  const ended = uploads.submit('a', said('succeeded'));
  await vi.advanceTimersByTimeAsync(0);
  finish();
  await Promise.all([flushed, ended]);
  expect(written).toEqual(['a processing', 'a succeeded 0']);
});

it('writes again what failed to be written', async () => {
  write.mockRejectedValueOnce(new Error('locked'));
  const onError = vi.fn();
  const uploads = createReflectCoalescer({ delayMs: 1000, write, onError });
  await uploads.submit('a', said('succeeded'));
  expect(onError).toHaveBeenCalledWith(new Error('locked'));
  await uploads.submit('a', said('succeeded'));
  expect(written).toEqual(['a succeeded 0']);
});
