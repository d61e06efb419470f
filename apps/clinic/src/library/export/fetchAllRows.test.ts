/*
 * Runs the paged reading of a searched table against a real test database, filled anew before each
 * test and closed after it. The tests share one list query and one reader, and use the progress
 * callback to step in between two parts: to delete a row or to abort.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { configureFts } from '#/library/data/search/configureFts';
import { openTestDatabase } from '#test/openTestDatabase';
import { completedList } from '../lists/paging/completedList';
import type { BuildListQuery } from '../lists/paging/ListQuery';
import { fetchAllPaginatedSearchTableRows } from './fetchAllRows';

/**
 * With 250 rows a read, this makes three parts: 250, 250 and 200.
 */
const COUNT = 700;

let opened: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  opened = await openTestDatabase();
  await configureFts(opened);
  // 101 shares no factor with 700, so the ids are unique but scattered: index 7 gets id 7. Order
  // by id thus differs from order by `org_local_id`.
  const people = Array.from({ length: COUNT }, (_, index) => ({
    id: `${(index * 101) % COUNT}`,
    first_name: index % 200 === 150 ? 'سامر' : 'سامر علي',
    org_local_id: String(1000 + index),
  }));
  await opened.insert('patient_profiles', ...people);
});
afterEach(() => opened.powersync.close());

const patients: BuildListQuery<{ id: string; first_name: string | null }> = (db) =>
  completedList(db.selectFrom('patient_profiles').select('id').orderBy('org_local_id', 'desc'), (ids) =>
    db.selectFrom('patient_profiles').select(['id', 'first_name']).where('id', 'in', ids),
  );

const readAll = (filterText: string, onProgress?: (share: number) => void, signal?: AbortSignal) =>
  fetchAllPaginatedSearchTableRows({
    ...opened,
    dialect: 'sqlite3',
    dbHelpers,
    table: 'patient_profiles',
    buildQuery: patients,
    filterText,
    onProgress,
    signal,
  });

it('reads a long list in parts, whole and in its order, but for what is deleted meanwhile', async () => {
  const getAll = vi.spyOn(opened.powersync, 'getAll');
  // Runs after the first part. Number 1000 sorts last, so its id is already listed but its row not
  // yet read.
  const deleteLast = vi.fn().mockImplementationOnce(() => {
    void opened.powersync.execute("DELETE FROM patient_profiles WHERE org_local_id = '1000'");
  });
  const names = await readAll('', deleteLast);
  const stored = await opened.db.selectFrom('patient_profiles').select('id').orderBy('org_local_id', 'desc').execute();
  expect(stored).toHaveLength(COUNT - 1);
  expect(names.map(({ id }) => id)).toEqual(stored.map(({ id }) => id));
  expect(deleteLast).toHaveBeenLastCalledWith(1);
  const lengths = await Promise.all(getAll.mock.results.map(async ({ value }) => (await value).length));
  // The last result is this test's own query for `stored`, which reads 699 rows at once.
  const longest = Math.max(...lengths.slice(0, -1));
  expect(longest).toBeGreaterThan(1);
  expect(longest).toBeLessThan(COUNT / 2);
});

it('keeps what is called just as it was searched for on top', async () => {
  const names = (await readAll('سامر')).map(({ first_name }) => first_name);
  expect(names).toHaveLength(COUNT);
  // Indexes 150, 350 and 550 have the bare name, so they take places 0 to 2.
  expect(names.lastIndexOf('سامر')).toBe(2);
});

it('stops where it is given up', async () => {
  const ended = new AbortController();
  const shares = vi.fn(() => ended.abort());
  // The second part is still read, but the signal is checked before its progress is reported.
  await expect(readAll('', shares, ended.signal)).rejects.toMatchObject({ name: 'AbortError' });
  expect(shares).toHaveBeenCalledOnce();
});
