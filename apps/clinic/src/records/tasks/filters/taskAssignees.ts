/** Roles by which tasks are filtered, in the order in which they are offered. */
export const TASK_ROLE_BUNDLES = ['doctor', 'assistant', 'admin'] as const;
export type TaskRoleBundle = (typeof TASK_ROLE_BUNDLES)[number];

export const TASK_ROLE_LABELS: Record<TaskRoleBundle, string> = {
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
  roles: TaskRoleBundle[] | null;
  /** Memberships; null stands for nobody. */
  members: (string | null)[] | null;
};

/** As `useOrganizationMembers` gives them. */
export type TaskMember = { id: string; roles: readonly string[] };

export const hasRole = (member: TaskMember, roles: readonly TaskRoleBundle[]) =>
  roles.some((role) => member.roles.includes(role));

/** The roles that are offered to filter by. */
export const visibleRoleBundles = (members: readonly TaskMember[], canSeeNonOwn: boolean): TaskRoleBundle[] =>
  canSeeNonOwn
    ? TASK_ROLE_BUNDLES.filter(
        (role) => members.filter((member) => hasRole(member, [role])).length >= ROLE_BUNDLE_MIN_MEMBERS,
      )
    : [];

export const isAssigneeFilterEmpty = ({ mine, unassigned, roles, members }: TaskAssigneeFilter) =>
  !mine && !unassigned && !roles?.length && !members?.length;

export const wantsUnassigned = ({ unassigned, members }: TaskAssigneeFilter) =>
  unassigned || Boolean(members?.includes(null));
