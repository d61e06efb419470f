/*
 * Runs the query against a real test database, opened anew for each case and closed after it. Each
 * case inserts the rows of another clinic along with its own, then compares the single result row.
 */
import type { TableName } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildEarliestDateQuery } from './createBuildEarliestDateQuery';

let opened: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  opened = await openTestDatabase();
});
afterEach(() => opened.powersync.close());

const of = (organization_id: string, row: object) => ({ organization_id, ...row });
const patient = (id: string, day: string, clinic = 'clinic') =>
  ['patient_profiles', of(clinic, { id, created_at: day })] as const;
/**
 * The due date is earlier than every expected day, so a query that read it in place of `paid_at`
 * would fail.
 */
const payment = (id: string, day: string | null, clinic = 'clinic') =>
  ['transactions', of(clinic, { id, paid_at: day, due_at: '2020-01-01' })] as const;
const treatment = (id: string, day: string | null, patient_profile_id = 'samer') =>
  ['treatments', { id, starts_at: day, patient_profile_id }] as const;

/**
 * All of these are older than the clinic's own rows, so a missing filter by clinic would show. The
 * treatment names no clinic itself: it belongs to one through its patient.
 */
const others = [
  patient('stranger', '2019-01-01', 'other'),
  payment('theirs', '2019-01-01', 'other'),
  treatment('theirs', '2019-01-01', 'stranger'),
];

it.each<[string | null, (readonly [TableName, object])[]]>([
  [null, []],
  ['2025-03-01', [patient('samer', '2025-03-01'), payment('due', null), treatment('unplanned', null)]],
  ['2025-02-01', [patient('samer', '2025-03-01'), payment('paid', '2025-02-01'), treatment('crown', '2025-03-02')]],
  ['2025-01-01', [patient('samer', '2025-03-01'), payment('paid', '2025-02-01'), treatment('crown', '2025-01-01')]],
])('finds the first day of a clinic: %s', async (expected, rows) => {
  for (const [table, row] of [...others, ...rows])
    await opened.db
      .insertInto(table)
      .values(row as never)
      .execute();
  // Without any data there is still one row, holding null, since an aggregate over nothing but
  // nulls gives null.
  expect(await createBuildEarliestDateQuery('clinic')(opened.db).execute()).toEqual([{ earliest_date: expected }]);
});
