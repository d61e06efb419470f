/*
 * Checks the rules for late, due and readable tasks against a test database. The `TASKS` have no
 * clinic and three further tasks do, so `find` keeps the two groups apart by `organization_id`.
 * Lateness is checked twice, by the query condition and by `isTaskLate`, and both have to name the
 * same tasks.
 */
import { sql } from 'kysely';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { readableTasksPredicate, type TaskReader } from './readableTasks';
import { dueWithinPredicate, isTaskLate, lateTaskPredicate } from './taskDue';

/**
 * Month 11 is December. The moments are built in local time, so today is the 22nd in whichever
 * zone the tests run.
 */
const NOW = new Date(2026, 11, 22, 10, 30);
const at = (day: number, ...time: number[]) => new Date(2026, 11, day, ...time).toISOString();
/**
 * By default due at local midnight. Days need two digits, as the date isn't padded.
 */
const wholeDay = (day: number, due_at = at(day)) => ({ due_at, due_is_all_day: 1, due_date: `2026-12-${day}` });

const TASKS = {
  never: {},
  yesterday: wholeDay(21),
  today: wholeDay(22),
  // Whoever chose the day was far west of here, or far east.
  'today, from the west': wholeDay(22, at(22, 11)),
  'yesterday, from the west': wholeDay(21, at(22, 11)),
  'today, from the east': wholeDay(22, at(21, 12)),
  'yesterday, without its date': { due_at: at(21), due_is_all_day: 1 },
  'today, without its date': { due_at: at(22), due_is_all_day: 1 },
  'a minute ago': { due_at: at(22, 10, 29), due_is_all_day: 0 },
  'in a minute': { due_at: at(22, 10, 31), due_is_all_day: 0 },
  'yesterday, and done': { ...wholeDay(21), completed_at: at(22) },
};

let system: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  system = await openTestDatabase();
  const nothing = { due_at: null, due_is_all_day: 0, due_date: null, completed_at: null };
  await system.insert('todos', ...Object.entries(TASKS).map(([id, due]) => ({ id, ...nothing, ...due })));
  await system.insert(
    'todos',
    ...['me', 'omar', null].map((member) => ({
      id: `of ${member}`,
      assigned_organization_member_id: member,
      organization_id: 'clinic',
    })),
  );
});
afterAll(() => system.powersync.close());

/**
 * Without `clinic`, searches the tasks that have none; without a condition, takes them all.
 * Sorted, as the query sets no order.
 */
const find = async (condition: ReturnType<typeof lateTaskPredicate> | null, clinic?: string) => {
  const tasks = system.db
    .selectFrom('todos')
    .select('id')
    .where('organization_id', 'is', clinic ?? null);
  const found = await tasks.where(condition ?? sql<boolean>`true`).execute();
  return found.map(({ id }) => id).sort();
};

it('calls late what was due before today, or at a time that has passed', async () => {
  // `yesterday, from the west` is late though its moment, 11:00 today, is still to come: the date
  // decides. Without a date, the moment is compared with today's midnight, so `today, without its
  // date` isn't late.
  const late = ['a minute ago', 'yesterday', 'yesterday, from the west', 'yesterday, without its date'];
  expect(await find(lateTaskPredicate(NOW))).toEqual(late);
  const nothing = { due_at: null, due_is_all_day: 0, due_date: null, completed_at: null };
  const drawn = Object.entries(TASKS).filter(([, task]) => isTaskLate({ ...nothing, ...task }, NOW));
  expect(drawn.map(([id]) => id).sort()).toEqual(late);
});

it('finds what is due on a day, in whichever time zone that was chosen', async () => {
  expect(await find(dueWithinPredicate({ fromIso: at(22), toIsoExclusive: at(23) }))).toEqual(
    Object.keys(TASKS)
      .filter((id) => id.startsWith('today') || id.includes('minute'))
      .sort(),
  );
});

// Unassigned tasks count as those of others, so `of null` goes with `of omar`. Without a member
// id, nothing is the viewer's own.
it.each<[TaskReader, string[]]>([
  [{ memberId: 'me', own: true, others: true }, ['of me', 'of null', 'of omar']],
  [{ memberId: 'me', own: true, others: false }, ['of me']],
  [{ memberId: 'me', own: false, others: true }, ['of null', 'of omar']],
  [{ memberId: 'me', own: false, others: false }, []],
  [{ memberId: null, own: true, others: false }, []],
])('%j reads the tasks %j', async (reader, tasks) => {
  expect(await find(readableTasksPredicate(reader), 'clinic')).toEqual(tasks);
});
