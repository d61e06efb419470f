/** Roles by which tasks are filtered, in the order in which they are offered. */
export const TASK_ROLE_BUNDLES = ['doctor', 'assistant', 'admin'] as const;
export type TaskRoleBundle = (typeof TASK_ROLE_BUNDLES)[number];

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
