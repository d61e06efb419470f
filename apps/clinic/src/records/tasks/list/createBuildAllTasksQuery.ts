import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { completedList } from '#/library/lists/paging/completedList';
import type { ListQuery } from '#/library/lists/paging/ListQuery';
import { type TaskScope, taskAssigneePredicate } from '../filters/taskScope';
import type { TaskFormRow } from '../taskMetaToRow';
import { readableTasksPredicate, type TaskReader } from './readableTasks';
import { type DueRange, dueWithinPredicate, lateTaskPredicate } from './taskDue';
import type { TaskSortKey } from './taskSorts';

export type AllTasksQuery = {
  organizationId: string;
  reader: TaskReader;
  /** Filters by assignee; without it, everybody's tasks are shown. */
  scope?: TaskScope;
  status?: 'open' | 'completed' | null;
  /** Shows only tasks that are late at this moment. */
  overdueAsOfIso?: string | null;
  /** Shows only tasks that are due on these days. */
  dueRange?: DueRange | null;
  /** The manual order by default. */
  sort?: TaskSortKey | null;
};

const ASSIGNEE = sql.ref<string | null>('todos.assigned_organization_member_id');
const ASSIGNEE_USER = sql<string | null>`(select user_id from user_organization_associations where id = ${ASSIGNEE})`;
/** Part of the assignee's name, by a subquery: a join by `user_id` would read everybody's names for each task. */
const nameOf = (name: 'first_name' | 'last_name') =>
  sql<string | null>`(select ${sql.ref(name)} from user_profiles where user_id = ${ASSIGNEE_USER} limit 1)`;

/** Written exactly as in the index `task_order`, so that SQLite sorts by the index alone, without reading all tasks. */
const TASK_ID = sql<string>`CAST(${sql.ref('todos.id')} as TEXT)`;

type Term = RawBuilder<unknown>;

const column = (name: 'created_at' | 'updated_at' | 'completed_at' | 'due_at' | 'order_key') =>
  sql.ref(`todos.${name}`);

const IS_COMPLETED = sql`${column('completed_at')} is not null`;

/** Tasks without a value come last, except in the manual order. */
const ORDERS: Readonly<Record<TaskSortKey, readonly Term[]>> = {
  incompleteFirst: [IS_COMPLETED, sql`${column('updated_at')} desc`, sql`${column('created_at')} desc`],
  manual: [column('order_key'), column('created_at')],
  // What is done isn't due any more.
  dueSoonest: [IS_COMPLETED, sql`${column('due_at')} asc nulls last`, column('order_key'), column('created_at')],
  recentlyAdded: [sql`${column('created_at')} desc`],
  oldestAdded: [sql`${column('created_at')} asc nulls last`],
  recentlyCompleted: [sql`${column('completed_at')} desc`, column('order_key')],
};

/** The tables on which the list depends, whatever its filters. */
export const ALL_TASKS_TABLES = ['todos', 'todo_reminders', 'user_organization_associations', 'user_profiles'] as const;

/** The clinic's tasks that the viewer may read and that pass the filters, each with all that a row shows. */
export const createBuildAllTasksQuery =
  ({ organizationId, reader, scope, status, overdueAsOfIso, dueRange, sort }: AllTasksQuery) =>
  (db: Kysely<ClinicDatabase>): ListQuery<TaskFormRow> => {
    const order = sql`${sql.join([...ORDERS[sort ?? 'manual'], TASK_ID])}`;
    const conditions = [
      readableTasksPredicate(reader),
      scope && taskAssigneePredicate(ASSIGNEE, scope),
      status && sql<boolean>`todos.completed_at is ${status === 'open' ? sql`null` : sql`not null`}`,
      overdueAsOfIso && lateTaskPredicate(new Date(overdueAsOfIso)),
      dueRange && dueWithinPredicate(dueRange),
    ];
    let ids = db.selectFrom('todos').select(TASK_ID.as('id')).where('todos.organization_id', '=', organizationId);
    for (const condition of conditions) if (condition) ids = ids.where(condition);

    return completedList(ids.orderBy(order), (found) =>
      db
        .selectFrom('todos')
        .selectAll('todos')
        .select([
          'todos.id as key',
          ASSIGNEE_USER.as('assignee_user_id'),
          nameOf('first_name').as('assignee_first_name'),
          nameOf('last_name').as('assignee_last_name'),
          sql<number>`(select count(*) from todo_reminders where todo_id = todos.id)`.as('reminder_count'),
        ])
        .where('todos.id', 'in', found)
        .orderBy(order),
    );
  };
