import { COLLEAGUE_ROLES, type ColleagueRole } from '@quorvelane/domain/permissions/roles';
import { listOrNull, valuesAfter } from '#/library/lists/selections';
import { type TaskAssigneeFilter, wantsUnassigned } from './taskAssignees';

export const ROLE_KEY_PREFIX = 'role.';
export const MEMBER_KEY_PREFIX = 'member.';

/** The choice that the pills show. */
type AssigneeSelection = { mine: boolean; unassigned: boolean; roles: ColleagueRole[]; memberIds: string[] };

const memberIdsOf = ({ members }: TaskAssigneeFilter) => (members ?? []).filter((id) => id !== null);

/** The values of the pills that are chosen. */
export const assigneeSelectionKeys = (filter: TaskAssigneeFilter): string[] => [
  ...(filter.mine ? ['mine'] : []),
  ...(wantsUnassigned(filter) ? ['unassigned'] : []),
  ...(filter.roles ?? []).map((role) => ROLE_KEY_PREFIX + role),
  ...memberIdsOf(filter).map((id) => MEMBER_KEY_PREFIX + id),
];

export const parseAssigneeSelectionKeys = (keys: readonly string[]): AssigneeSelection => ({
  mine: keys.includes('mine'),
  unassigned: keys.includes('unassigned'),
  roles: valuesAfter(ROLE_KEY_PREFIX, keys).flatMap((name) => COLLEAGUE_ROLES.find((role) => role === name) ?? []),
  memberIds: valuesAfter(MEMBER_KEY_PREFIX, keys),
});

type Change = { prev: TaskAssigneeFilter; next: AssigneeSelection };

/**
 * The filter after other pills were chosen. The viewer can be combined with members, and roles with each other; tasks
 * without an assignee stand alone. Of pills that can't be combined, those that were chosen last stay.
 */
export const resolveAssigneeExclusivity = ({ prev, next }: Change): TaskAssigneeFilter => {
  if (next.unassigned && !wantsUnassigned(prev)) return { mine: false, unassigned: true, roles: null, members: null };
  const hasNewRole = next.roles.some((role) => !prev.roles?.includes(role));
  const hasNewMember = (next.mine && !prev.mine) || next.memberIds.some((id) => !prev.members?.includes(id));
  return {
    mine: next.mine && !hasNewRole,
    unassigned: next.unassigned && !hasNewRole && !hasNewMember,
    roles: hasNewMember ? null : listOrNull(next.roles),
    members: hasNewRole ? null : listOrNull(next.memberIds),
  };
};
