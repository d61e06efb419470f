import { type RawBuilder, sql } from 'kysely';
import {
  hasRole,
  isAssigneeFilterEmpty,
  type TaskAssigneeFilter,
  type TaskMember,
  wantsUnassigned,
} from './taskAssignees';

/** A `TaskAssigneeFilter` whose roles have been replaced by the members who have them. */
export type TaskScope = {
  /** Whether no tasks are shown at all: they are switched off, or nobody matches the filter. */
  hidden: boolean;
  /** Memberships; with none of them, and without `includeUnassigned`, everybody's are shown. */
  ids: readonly string[];
  includeUnassigned: boolean;
};

/** The memberships that were chosen, one by one or by their roles. The viewer's is null until it is known. */
export const resolveAssigneeIds = (
  { mine, roles, members: chosen }: TaskAssigneeFilter,
  viewerMembershipId: string | null | undefined,
  members: readonly TaskMember[],
): string[] => {
  const ids = [
    mine ? viewerMembershipId : null,
    ...members.filter((member) => hasRole(member, roles ?? [])).map(({ id }) => id),
    ...(chosen ?? []),
  ];
  return [...new Set(ids.filter((id) => typeof id === 'string'))];
};

/** Distinguishes "everybody" from "nobody matches", for both of which `resolveAssigneeIds` returns no ids. */
export const resolveTaskScope = (
  filter: TaskAssigneeFilter,
  viewerMembershipId: string | null | undefined,
  members: readonly TaskMember[],
): TaskScope => {
  const ids = resolveAssigneeIds(filter, viewerMembershipId, members);
  const includeUnassigned = wantsUnassigned(filter);
  return { hidden: !isAssigneeFilterEmpty(filter) && ids.length === 0 && !includeUnassigned, ids, includeUnassigned };
};

/** The scope as an SQL condition on the column of the assignee; null if all tasks are shown. */
export const taskAssigneePredicate = (
  column: RawBuilder<string | null>,
  { hidden, ids, includeUnassigned }: TaskScope,
): RawBuilder<boolean> | null => {
  if (hidden) return sql`false`;
  const isTheirs = sql<boolean>`${column} in (${sql.join(ids)})`;
  if (!includeUnassigned) return ids.length > 0 ? isTheirs : null;
  return ids.length > 0 ? sql`(${isTheirs} or ${column} is null)` : sql`${column} is null`;
};
