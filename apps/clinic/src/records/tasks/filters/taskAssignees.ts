import { COLLEAGUE_ROLES, type ColleagueRole } from '@quorvelane/domain/permissions/roles';

export const TASK_ROLE_LABELS: Readonly<Record<ColleagueRole, string>> = {
  doctor: 'كل الأطباء',
  assistant: 'كل المساعدين',
  admin: 'كل المديرين',
};

/** A single member with a role is offered by name. */
export const ROLE_BUNDLE_MIN_MEMBERS = 2;

/** Whose tasks are shown; everybody's if nothing is chosen. */
export type TaskAssigneeFilter = {
  /** The viewer's. */
  mine: boolean;
  /** Those that are nobody's. */
  unassigned: boolean;
  roles: ColleagueRole[] | null;
  /** Memberships; null stands for nobody. */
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
