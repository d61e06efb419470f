/*
 * Runs the transfer hooks against a fake engine whose rows and listeners live in module variables.
 * A test replaces `rows`, calls the registered watchers and lets fake time pass, after which the
 * hooks must show the new list; `change` does all three for one file. Renders, reads and
 * subscriptions are counted too, because a hook that gives the right value too often would still
 * be a regression.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeTransfer } from '#/library/files/fixtures/makeTransfer';
import type { ListedTransfer } from '#/library/files/vocabulary';
import {
  useEngineDownloadState,
  useEngineDownloadStates,
  useEngineUploadState,
  useEngineUploadStates,
} from './useEngineTransfers';

/**
 * `vi.mock` is moved above the imports, so the object that its factory refers to has to be hoisted
 * with it.
 */
const device = vi.hoisted(() => ({ system: {} }));
vi.mock('#/library/data/liveQueries', () => ({ useSystem: () => device.system }));

let rows: ListedTransfer[];
/**
 * Each read copies the rows, so a record with the same content is still a new object. A hook that
 * compared fresh rows by identity alone would therefore render after every read and fail below.
 */
const listTransfers = vi.fn(async () => rows.map((row) => ({ ...row })));
const watchers = new Set<() => void>();
const watch = (listener: () => void) => {
  watchers.add(listener);
  return () => void watchers.delete(listener);
};

beforeEach(() => {
  vi.useFakeTimers();
  device.system = { ensureDocuments: async () => ({ watch, listTransfers }) };
  rows = [
    makeTransfer({ fileId: 'xray' }),
    makeTransfer({ fileId: 'xray', kind: 'upload', status: 'succeeded' }),
    makeTransfer({ fileId: 'other patient' }),
  ];
  listTransfers.mockClear();
});
afterEach(() => void vi.useRealTimers());

/**
 * The async variant also lets promises resolve between the timers, which reading the list needs.
 */
const settle = () => act(() => vi.advanceTimersByTimeAsync(1000));

const change = async (fileId: string, progress: number) => {
  rows = rows.map((row) => (row.fileId === fileId ? { ...row, progress } : row));
  for (const watcher of watchers) watcher();
  await settle();
};

it('gives the transfers of the followed files, and renders only when one of them has changed', async () => {
  const draw = vi.fn(useEngineDownloadStates);
  const { result, rerender, unmount } = renderHook(({ ids, isOn }) => draw(ids, isOn), {
    initialProps: { ids: ['xray', 'letter'], isOn: true },
  });
  const cell = renderHook(() => useEngineDownloadState('letter'));
  const uploads = renderHook(() => useEngineUploadStates(['xray'], true));
  await settle();
  // `letter` is followed but has no transfer yet, so it gets no key at all, not a null.
  expect([...result.current.keys()]).toEqual(['xray']);
  expect(uploads.result.current.get('xray')).toMatchObject({ kind: 'upload', status: 'succeeded' });
  // Three mounted hooks share one subscription to the engine.
  expect(watchers.size).toBe(1);

  const before = result.current;
  draw.mockClear();
  await change('other patient', 0.5);
  rerender({ ids: ['letter', 'xray'], isOn: true });
  // The single call is the `rerender` itself: the other patient's change adds none, and the
  // swapped ids still give the same map.
  expect(draw).toHaveBeenCalledTimes(1);
  expect(result.current).toBe(before);

  await change('xray', 0.5);
  expect(result.current.get('xray')?.progress).toBe(0.5);
  // A new row for a file that was followed from the start must reach both the list and the cell.
  rows = [...rows, makeTransfer({ fileId: 'letter', status: 'processing' })];
  await change('letter', 0.1);
  expect(cell.result.current?.progress).toBe(0.1);
  expect(result.current.size).toBe(2);

  rerender({ ids: ['letter', 'xray'], isOn: false });
  expect(result.current.size).toBe(0);
  for (const hook of [{ unmount }, cell, uploads]) hook.unmount();
  // The last hook to leave must also release the engine's listener.
  expect(watchers.size).toBe(0);
});

it('reads the transfers only a few times for a burst of changes, and ends with the latest', async () => {
  const { result } = renderHook(() => useEngineDownloadState('xray'));
  await settle();
  listTransfers.mockClear();
  for (let step = 1; step <= 50; step += 1) {
    // Fifty notifications follow each other with no time between them; the last one carries 50 /
    // 50 = 1.
    rows = [makeTransfer({ fileId: 'xray', progress: step / 50 })];
    for (const watcher of watchers) watcher();
  }
  await settle();
  expect(result.current?.progress).toBe(1);
  expect(listTransfers.mock.calls.length).toBeLessThan(4);
});

it('gives undefined until the transfers are read, and only then null for a file without an upload', async () => {
  const { result } = renderHook(() => useEngineUploadState('letter'));
  expect(result.current).toBeUndefined();
  await settle();
  expect(result.current).toBeNull();
});
