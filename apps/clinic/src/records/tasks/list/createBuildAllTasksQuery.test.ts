/*
 * Runs the query of the task list against a test database filled once with five tasks of one
 * clinic and one of another. The clinic's task ids are single letters, so each expected list is a
 * short string such as `baedc`. The tests only read, so they can share the rows.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { type AllTasksQuery, createBuildAllTasksQuery } from './createBuildAllTasksQuery';
import type { TaskSortKey } from './taskSorts';

/**
 * Takes 1 to 9 only, as the zero before it is fixed.
 */
const day = (number: number) => `2026-12-0${number}T08:00:00.000Z`;
const EVERYBODY: AllTasksQuery = {
  organizationId: 'clinic',
  reader: { memberId: 'rana', own: true, others: true },
};

let system: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  system = await openTestDatabase();
  await system.insert(
    'user_organization_associations',
    { id: 'rana', user_id: 'user' },
    { id: 'new', user_id: 'none' },
  );
  // `new` gets no profile, so that one assignee has no name.
  await system.insert('user_profiles', { id: 'profile', user_id: 'user', first_name: 'رنا', last_name: 'الحلبي' });
  const task = (id: string, more: object) => ({
    id,
    organization_id: 'clinic',
    order_key: id,
    created_at: day(1),
    ...more,
  });
  // The gaps matter: `b` has no due date, `d` no order key and `e` no creation date, which shows
  // where the orders put missing values.
  await system.insert(
    'todos',
    task('a', { updated_at: day(4), due_at: day(9), assigned_organization_member_id: 'rana' }),
    task('b', { updated_at: day(5), created_at: day(2), assigned_organization_member_id: 'new' }),
    task('c', { updated_at: day(6), due_at: day(2), completed_at: day(6) }),
    task('d', { updated_at: day(7), due_at: day(8), completed_at: day(5), order_key: null }),
    // As older devices have stored it.
    task('e', { due_at: day(9), created_at: null }),
    task('elsewhere', { organization_id: 'other' }),
  );
  await system.insert('todo_reminders', { id: 'one', todo_id: 'a' }, { id: 'two', todo_id: 'a' });
});
afterAll(() => system.powersync.close());

const list = (query: Partial<AllTasksQuery>) =>
  createBuildAllTasksQuery({ ...EVERYBODY, ...query })(system.db).execute();
const idsOf = async (query: Partial<AllTasksQuery>) => (await list(query)).map(({ id }) => id).join('');

// In `incompleteFirst`, the open tasks come by last update, `b` (5th), `a` (4th), then `e` without
// one, and after them the completed `d` (7th) and `c` (6th). In the manual order `d` leads, since
// SQLite sorts null first.
it.each<[TaskSortKey | null, string]>([
  ['incompleteFirst', 'baedc'],
  ['manual', 'dabce'],
  [null, 'dabce'],
  ['dueSoonest', 'aebcd'],
  ['recentlyAdded', 'bacde'],
  ['oldestAdded', 'acdbe'],
  ['recentlyCompleted', 'cdabe'],
])('in the order %s lists %s', async (sort, ids) => {
  expect(await idsOf({ sort })).toBe(ids);
});

// The range starts exactly when `d` is due and ends exactly when `a` and `e` are, so it checks
// that the start counts and the end doesn't.
it.each<[string, Partial<AllTasksQuery>, string]>([
  ['open ones', { status: 'open' }, 'abe'],
  ['completed ones', { status: 'completed' }, 'dc'],
  ['late ones', { overdueAsOfIso: '2026-12-09T09:00:00.000Z' }, 'ae'],
  ['what is due within days', { dueRange: { fromIso: day(8), toIsoExclusive: day(9) } }, 'd'],
  ['those of a member', { scope: { hidden: false, ids: ['rana'], includeUnassigned: false } }, 'a'],
  ['those of nobody who was chosen', { scope: { hidden: true, ids: [], includeUnassigned: false } }, ''],
  ['those that the viewer may read', { reader: { memberId: 'rana', own: true, others: false } }, 'a'],
])('can show only %s', async (_, query, ids) => {
  expect(await idsOf(query)).toBe(ids);
});

it('reads each task with its assignee, even one without a name, and its number of reminders', async () => {
  const [first, second] = await list({ status: 'open' });
  expect(first).toMatchObject({ key: 'a', assignee_user_id: 'user', assignee_first_name: 'رنا', reminder_count: 2 });
  expect(second).toMatchObject({ assignee_user_id: 'none', assignee_first_name: null, reminder_count: 0 });
});
