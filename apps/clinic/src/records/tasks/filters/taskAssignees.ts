import { COLLEAGUE_ROLES, type ColleagueRole } from '@quorvelane/domain/permissions/roles';

export const TASK_ROLE_LABELS: Readonly<Record<ColleagueRole, string>> = {
  doctor: 'كل الأطباء',
  assistant: 'كل المساعدين',
  admin: 'كل المديرين',
};

/** A role is offered as a filter from this many members on. A single one is offered by name anyway. */
export const ROLE_BUNDLE_MIN_MEMBERS = 2;

/** Whose tasks are shown; everybody's if nothing is chosen. */
export type TaskAssigneeFilter = {
  /** The viewer's tasks. */
  mine: boolean;
  /** Tasks without an assignee. */
  unassigned: boolean;
  roles: ColleagueRole[] | null;
  /** Memberships; null stands for tasks without an assignee. */
  members: (string | null)[] | null;
};

/** As `useOrganizationMembers` gives them. */
export type TaskMember = { id: string; roles: readonly string[] };

export const hasRole = (member: TaskMember, roles: readonly ColleagueRole[]) =>
  roles.some((role) => member.roles.includes(role));

/** The roles that are offered to filter by. */
export const visibleRoleBundles = (members: readonly TaskMember[], canSeeNonOwn: boolean): ColleagueRole[] =>
  canSeeNonOwn
    ? COLLEAGUE_ROLES.filter(
        (role) => members.filter((member) => hasRole(member, [role])).length >= ROLE_BUNDLE_MIN_MEMBERS,
      )
    : [];

export const isAssigneeFilterEmpty = ({ mine, unassigned, roles, members }: TaskAssigneeFilter) =>
  !mine && !unassigned && !roles?.length && !members?.length;

export const wantsUnassigned = ({ unassigned, members }: TaskAssigneeFilter) =>
  unassigned || Boolean(members?.includes(null));
