/*
 * Moves tasks in a test database and checks the resulting order as a string of ids, along with how
 * many keys changed. The ids are single letters, so 'bacd' is both the order passed to `moveTask`
 * and the one expected back from `openTasks`.
 */
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { moveTask } from './moveTask';
import { openTasks } from './openTasks';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  clinic = await openTestDatabase();
  return () => clinic.powersync.close();
});

/**
 * `updated_at` is the id, so tasks with equal or missing keys are stored in alphabetical order,
 * and a changed `updated_at` would show.
 */
const store = (keys: Record<string, string | null>) =>
  clinic.insert(
    'todos',
    ...Object.entries(keys).map(([id, order_key]) => ({ id, order_key, organization_id: 'clinic', updated_at: id })),
  );
const stored = () => openTasks(clinic.db, 'clinic').select(['id', 'order_key', 'updated_at']).execute();
const move = (taskId: string, order: string) =>
  moveTask(clinic.db, { organizationId: 'clinic', taskId, order: [...order] });
const inOrder = async () => (await stored()).map(({ id }) => id).join('');

const KEYS = { a: 'a0', b: 'a1', c: 'a2', d: 'a3' };
/**
 * Moving 'e' behind 'b' leaves no room before 'c' and 'd', which share the key 'a1', so all three
 * get keys above it. Only two count as changed, because 'e' receives 'a2' again.
 */
const TWINS = { a: 'a0', b: 'a1', c: 'a1', d: 'a1', e: 'a2' };
/**
 * Rows without a key come first in SQLite. Hence 'a' can stay without one when 'c' moves behind
 * it, but needs one when 'c' moves to the top.
 */
const KEYLESS = { a: null, b: null, c: null };

it.each([
  ['down by one', KEYS, 'a', 'bacd', 1],
  ['three down, to the end', KEYS, 'a', 'bcda', 1],
  ['up', KEYS, 'd', 'adbc', 1],
  ['to the top', KEYS, 'c', 'cabd', 1],
  ['nowhere', KEYS, 'c', 'abcd', 0],
  ['between two with the same key', TWINS, 'e', 'abecd', 2],
  ['after all that share a key', TWINS, 'a', 'bcdae', 1],
  ['among some without keys', KEYLESS, 'c', 'acb', 2],
  ['to the top of some without keys', KEYLESS, 'c', 'cab', 3],
])('moves a task %s, and writes no more than that needs', async (_, keys, id, order, writes) => {
  await store(keys);
  const before = await stored();
  await move(id, order);
  expect(await inOrder()).toBe(order);
  const after = await stored();
  expect(
    after.filter((task) => !before.some((other) => other.order_key === task.order_key && other.id === task.id)),
  ).toHaveLength(writes);
  // Else a list of what was changed last would begin with them.
  expect(after.every(({ id: task, updated_at }) => updated_at === task)).toBe(true);
});

it('moves a task among those that are stored by now, though others were added, completed or not shown', async () => {
  await store(KEYS);
  // 'Zz' sorts before 'a0', since capitals precede small letters. So 'n' is first, though the
  // orders below don't mention it.
  await clinic.insert('todos', { id: 'n', order_key: 'Zz', organization_id: 'clinic' });
  await clinic.db.updateTable('todos').set({ completed_at: 'now' }).where('id', '=', 'c').execute();
  // 'c' is completed and no longer among the open tasks, so 'a' goes behind 'b', the nearest one
  // above it that is left.
  await move('a', 'bcad');
  expect(await inOrder()).toBe('nbad');
  // The top of what was shown is the place right before 'b', not the top of all: 'n' stays first.
  await move('d', 'dba');
  expect(await inOrder()).toBe('ndba');
  await move('c', 'cdba');
  expect(await inOrder()).toBe('ndba');
});
