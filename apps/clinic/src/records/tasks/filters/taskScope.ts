import { type RawBuilder, sql } from 'kysely';
import {
  hasRole,
  isAssigneeFilterEmpty,
  type TaskAssigneeFilter,
  type TaskMember,
  wantsUnassigned,
} from './taskAssignees';

/** Which tasks are shown, once it is known who has which role. */
export type TaskScope = {
  /** None at all: switched off, or nobody is who was chosen. */
  hidden: boolean;
  /** Memberships; with none of them, and without `includeUnassigned`, everybody's are shown. */
  ids: readonly string[];
  includeUnassigned: boolean;
};

/** The memberships that were chosen, one by one or by their roles; the viewer's is null until it is known. */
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

/** Tells "everybody" from "nobody is who was chosen", which `resolveAssigneeIds` alone doesn't. */
export const resolveTaskScope = (
  filter: TaskAssigneeFilter,
  viewerMembershipId: string | null | undefined,
  members: readonly TaskMember[],
): TaskScope => {
  const ids = resolveAssigneeIds(filter, viewerMembershipId, members);
  const includeUnassigned = wantsUnassigned(filter);
  return { hidden: !isAssigneeFilterEmpty(filter) && ids.length === 0 && !includeUnassigned, ids, includeUnassigned };
};

/** The same as a condition on the column that says whose a task is; null when there is none. */
export const taskAssigneePredicate = (
  column: RawBuilder<string | null>,
  { hidden, ids, includeUnassigned }: TaskScope,
): RawBuilder<boolean> | null => {
  if (hidden) return sql`false`;
  const isTheirs = sql<boolean>`${column} in (${sql.join(ids)})`;
  if (!includeUnassigned) return ids.length > 0 ? isTheirs : null;
  return ids.length > 0 ? sql`(${isTheirs} or ${column} is null)` : sql`${column} is null`;
};
