import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { keysBetween } from '#/library/lists/paging/orderKeys';
import { openTasks } from './openTasks';

type Task = { id: string; order_key: string | null };
type Move = {
  taskId: string;
  /** All tasks that were shown, in their new order. */
  order: readonly string[];
};

/**
 * The order keys that bring a task to its place in `order`: usually one. If its neighbours have the same key, or none,
 * those after it get new ones, too, but no more than needed: the device may lack tasks of others, which must keep their
 * places among these. `tasks` are the stored ones, in order.
 */
const keysAfterMove = (tasks: readonly Task[], { taskId, order }: Move): Task[] => {
  const others = tasks.filter(({ id }) => id !== taskId);
  const placeOf = (id: string | undefined) => others.findIndex((task) => task.id === id);
  const isThere = (id: string) => placeOf(id) >= 0;
  const moved = order.indexOf(taskId);
  const below = order.slice(moved + 1).find(isThere);
  const place = moved > 0 ? placeOf(order.slice(0, moved).findLast(isThere)) + 1 : Math.max(0, placeOf(below));
  if (tasks[place]?.id === taskId) return [];

  const before = others[place - 1]?.order_key ?? null;
  const after = others.slice(place);
  const next = after.findIndex(({ order_key: key }) => key !== null && (before === null || key > before));
  const stuck = next < 0 ? after : after.slice(0, next);
  const keys = keysBetween(before, after[stuck.length]?.order_key, stuck.length + 1);
  return [taskId, ...stuck.map(({ id }) => id)].map((id, index) => ({ id, order_key: keys[index] as string }));
};

/** Moves an open task to another place. `updated_at` doesn't change, since other lists are sorted by it. */
export const moveTask = (
  db: Kysely<ClinicDatabase>,
  { organizationId, ...move }: Move & { organizationId: string },
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const tasks = await openTasks(transaction, organizationId).select(['id', 'order_key']).execute();
    // A colleague may have completed or deleted it meanwhile.
    if (!tasks.some(({ id }) => id === move.taskId)) return;
    for (const { id, order_key } of keysAfterMove(tasks, move)) {
      await transaction.updateTable('todos').set({ order_key }).where('id', '=', id).execute();
    }
  });
