import type { StoredRow } from '@quorvelane/domain/tables';
import { type RawBuilder, sql } from 'kysely';
import { type PlainDate, plainDateFromStored, plainDateToDate, Temporal, toPlainDate } from '#/utils/plainDates';

/*
 * Whether tasks are late, and on which days they are due: for tasks that are shown, and as conditions for queries. A
 * whole day is the same date in every time zone, and its task is late only after it. The midnight in its `due_at` is
 * that of the zone in which it was chosen.
 */

type Due = Pick<StoredRow<'todos'>, 'due_at' | 'due_is_all_day' | 'due_date'>;
export type DueRange = { fromIso: string; toIsoExclusive: string };
type OpenOrDone = Due & Pick<StoredRow<'todos'>, 'completed_at'>;

/** The date of a task that is due on a whole day; null for one that is due at a time of it, or never. */
export const wholeDayOf = ({ due_at: moment, due_is_all_day: isWholeDay, due_date: date }: Due): PlainDate | null =>
  isWholeDay ? plainDateFromStored(date ?? moment) : null;

/** A completed task is never late. */
export const isTaskLate = (task: OpenOrDone, now: Date): boolean => {
  if (task.completed_at || !task.due_at) return false;
  const date = wholeDayOf(task);
  return date ? Temporal.PlainDate.compare(date, toPlainDate(now)) < 0 : task.due_at < now.toISOString();
};

const HAS_DATE = sql`todos.due_is_all_day = 1 and todos.due_date is not null`;

/** A condition for tasks whose day or time is over, completed or not. */
export const pastTaskPredicate = (now: Date): RawBuilder<boolean> => {
  const today = toPlainDate(now);
  const midnight = plainDateToDate(today).toISOString();
  return sql`case when ${HAS_DATE} then todos.due_date < ${today.toString()}
    else todos.due_at < iif(todos.due_is_all_day = 1, ${midnight}, ${now.toISOString()}) end`;
};

/** `isTaskLate` as a condition. */
export const lateTaskPredicate = (now: Date): RawBuilder<boolean> =>
  sql`todos.completed_at is null and ${pastTaskPredicate(now)}`;

/** A condition for tasks due on one of these days, given by the moments at which the first begins and the last ends. */
export const dueWithinPredicate = ({ fromIso, toIsoExclusive }: DueRange): RawBuilder<boolean> => {
  const [from, end] = [fromIso, toIsoExclusive].map((moment) => toPlainDate(new Date(moment)).toString());
  return sql`case when ${HAS_DATE} then todos.due_date >= ${from} and todos.due_date < ${end}
    else todos.due_at >= ${fromIso} and todos.due_at < ${toIsoExclusive} end`;
};
