import type { StoredRow } from '@quorvelane/domain/tables';
import { type RawBuilder, sql } from 'kysely';
import { type PlainDate, plainDateFromStored, plainDateToDate, Temporal, toPlainDate } from '#/utils/plainDates';

/*
 * What is late, and what is due on which days: for tasks that are drawn, and for queries. A whole day is the same date
 * everywhere, and its task is late only after it. The midnight in its `due_at` is that of whoever chose it.
 */

type Due = Pick<StoredRow<'todos'>, 'due_at' | 'due_is_all_day' | 'due_date'>;
export type DueRange = { fromIso: string; toIsoExclusive: string };
type OpenOrDone = Due & Pick<StoredRow<'todos'>, 'completed_at'>;

/** The date of a task that is due on a whole day; null for one that is due at a time of it, or never. */
export const wholeDayOf = ({ due_at: moment, due_is_all_day: isWholeDay, due_date: date }: Due): PlainDate | null =>
  isWholeDay ? plainDateFromStored(date ?? moment) : null;

/** What is done is never late. */
export const isTaskLate = (task: OpenOrDone, now: Date): boolean => {
  if (task.completed_at || !task.due_at) return false;
  const date = wholeDayOf(task);
  return date ? Temporal.PlainDate.compare(date, toPlainDate(now)) < 0 : task.due_at < now.toISOString();
};

const HAS_DATE = sql`todos.due_is_all_day = 1 and todos.due_date is not null`;

/** Its day or time is over, whether it was done or not. */
export const pastTaskPredicate = (now: Date): RawBuilder<boolean> => {
  const today = toPlainDate(now);
  const midnight = plainDateToDate(today).toISOString();
  return sql`case when ${HAS_DATE} then todos.due_date < ${today.toString()}
    else todos.due_at < iif(todos.due_is_all_day = 1, ${midnight}, ${now.toISOString()}) end`;
};

/** The same as `isTaskLate`, as a condition. */
export const lateTaskPredicate = (now: Date): RawBuilder<boolean> =>
  sql`todos.completed_at is null and ${pastTaskPredicate(now)}`;

/** Due on one of these days, which are given by the moments at which the first begins and the last ends. */
export const dueWithinPredicate = ({ fromIso, toIsoExclusive }: DueRange): RawBuilder<boolean> => {
  const [from, end] = [fromIso, toIsoExclusive].map((moment) => toPlainDate(new Date(moment)).toString());
  return sql`case when ${HAS_DATE} then todos.due_date >= ${from} and todos.due_date < ${end}
    else todos.due_at >= ${fromIso} and todos.due_at < ${toIsoExclusive} end`;
};
