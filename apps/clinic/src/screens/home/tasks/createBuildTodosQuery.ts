/*
 * Builds the queries behind the home page's tasks: the open ones, the completed ones and the
 * number of the latter. Each builder takes the organization and the reader, and returns a function
 * that still needs the database. What the reader may not see is filtered out in the query itself.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { readableTasksPredicate, type TaskReader } from '#/records/tasks/list/readableTasks';
import { openTasks } from '#/records/tasks/openTasks';

type Db = Kysely<ClinicDatabase>;
/**
 * The literal types let Kysely derive the type of a row from these names.
 */
const COLUMNS = ['id', 'description', 'completed_at', 'assigned_organization_member_id'] as const;
/**
 * Where there is no predicate, nothing is to be held back, and `true` lets every row pass.
 */
const readableBy = (reader: TaskReader) => readableTasksPredicate(reader) ?? sql<boolean>`true`;

/** A clinic's open tasks, in the order that its members give them. */
export const createBuildTodosQuery = rememberBuilders(
  (organizationId: string, reader: TaskReader) => (db: Db) =>
    openTasks(db, organizationId).select(COLUMNS).where(readableBy(reader)),
);

/**
 * The list and its count both start from here, so that the number on the button agrees with the
 * rows below it.
 */
const completedTasks = (db: Db, organizationId: string, reader: TaskReader) =>
  db
    .selectFrom('todos')
    .where('organization_id', '=', organizationId)
    .where('completed_at', 'is not', null)
    .where(readableBy(reader));

/** A clinic's completed tasks, the latest last. */
export const createBuildCompletedTodosQuery = rememberBuilders(
  (organizationId: string, reader: TaskReader) => (db: Db) =>
    completedTasks(db, organizationId, reader).select(COLUMNS).orderBy('completed_at').orderBy('id'),
);

/**
 * An aggregate without grouping yields exactly one row, with 0 if no task matches.
 */
export const createBuildCompletedCountQuery = rememberBuilders(
  (organizationId: string, reader: TaskReader) => (db: Db) =>
    completedTasks(db, organizationId, reader).select(({ fn }) => fn.countAll<number>().as('count')),
);
