/*
 * Checks how the thumbnail store batches its reads, follows changes and evicts, using a real test
 * database and a fake `watch`. The spy on `selectFrom` counts the queries, and the collected
 * signals show when watching starts and ends. Reads are asynchronous, so the tests poll until a
 * picture has arrived.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createThumbnailStore } from './thumbnailStore';

/**
 * Filled by `open` and emptied after each test, so a database is closed even when its test fails.
 */
const opened: { close: () => Promise<void> }[] = [];
afterEach(async () => {
  for (const database of opened.splice(0)) await database.close();
});

const open = async () => {
  const { db, insert, powersync } = await openTestDatabase();
  opened.push(powersync);
  const selectFrom = vi.spyOn(db, 'selectFrom');
  let change = () => {};
  const signals: AbortSignal[] = [];
  const store = createThumbnailStore({
    db,
    changeCount: 0,
    // Reports nothing by itself: it keeps the callback, and a test decides when the table has
    // changed.
    watch: async (_sql, _parameters, { onResult }, { signal }) => {
      change = onResult;
      signals.push(signal);
    },
  });
  // `change` is wrapped because the variable is only assigned at the first subscription. Returned
  // directly, it would still be the function that does nothing.
  return { db, insert, store, selectFrom, signals, change: () => change() };
};

it('reads the thumbnails of all cells that appear together in one query, and caches them', async () => {
  const { insert, store, selectFrom, signals } = await open();
  const ids = Array.from({ length: 60 }, (_, place) => `d${place}`);
  await insert('patient_documents', ...ids.map((id) => ({ id, thumbnail_base64: `picture of ${id}` })));
  const leave = ids.map((id) => store.subscribe(id, () => {}));
  await expect.poll(() => store.get('d59')?.thumbnail_base64).toBe('picture of d59');
  expect(selectFrom).toHaveBeenCalledOnce();

  for (const stop of leave) stop();
  // One signal for 60 subscriptions: the first starts the watch, and the end of the last aborts
  // it.
  expect(signals.map(({ aborted }) => aborted)).toEqual([true]);
  store.subscribe('d7', () => {});
  // Read without polling: the picture must come from the cache at once.
  expect(store.get('d7')?.thumbnail_base64).toBe('picture of d7');
  expect(selectFrom).toHaveBeenCalledOnce();
});

it('shows a thumbnail that arrives after its document', async () => {
  const { db, insert, store, change } = await open();
  await insert('patient_documents', { id: 'early', thumbnail_base64: 'first' });
  await insert('patient_documents', { id: 'late' });
  const draw = vi.fn();
  store.subscribe('early', () => {});
  store.subscribe('late', draw);
  // One query reads both: once it has found this one, it has also missed the other.
  await expect.poll(() => store.get('early')).toBeDefined();
  await db.updateTable('patient_documents').set({ thumbnail_base64: 'here' }).where('id', '=', 'late').execute();
  // The store waits 500 ms before it reads again, so the picture can't be there immediately.
  change();
  await expect.poll(() => store.get('late')?.thumbnail_base64).toBe('here');
  expect(draw).toHaveBeenCalledOnce();
});

it('evicts the thumbnails that were out of sight for longest, never one in sight', async () => {
  const { insert, store } = await open();
  // 50 more than the 400 that the store keeps. While all are subscribed, none may be evicted, so
  // the cache grows beyond its limit.
  const ids = Array.from({ length: 450 }, (_, place) => `d${place}`);
  await insert('patient_documents', ...ids.map((id) => ({ id, thumbnail_base64: id })));
  store.subscribe('d0', () => {});
  const leave = ids.slice(1).map((id) => store.subscribe(id, () => {}));
  await expect.poll(() => store.get('d449')).toBeDefined();
  for (const stop of leave) stop();
  // Eviction runs when a thumbnail is asked for.
  store.subscribe('d449', () => {});
  // Subscribing to `d449` moves it to the end and evicts from the front: `d0` is skipped because
  // it has a listener, and 50 others go, `d1` among them, until 400 remain.
  expect([store.get('d0'), store.get('d1'), store.get('d449')].map(Boolean)).toEqual([true, false, true]);
});
