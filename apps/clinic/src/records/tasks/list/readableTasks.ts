import { type RawBuilder, sql } from 'kysely';

/** The viewer, and whether they may read their own tasks and those of others, which include unassigned ones. */
export type TaskReader = { memberId: string | null; own: boolean; others: boolean };

/**
 * The tasks that the viewer may read, as a condition; null when these are all. Devices get no others, but when a right
 * is taken away, those that were there stay until the next sync.
 */
export const readableTasksPredicate = ({ memberId, own, others }: TaskReader): RawBuilder<boolean> | null => {
  if (own && others) return null;
  if (!own && !others) return sql`false`;
  const isOwn = memberId ? sql<boolean>`todos.assigned_organization_member_id is ${memberId}` : sql<boolean>`false`;
  return own ? isOwn : sql`not (${isOwn})`;
};
