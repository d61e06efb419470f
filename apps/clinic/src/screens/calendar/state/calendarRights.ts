import { observable } from '@legendapp/state';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { type TasksPermissions, taskBucketGates } from '#/records/tasks/tasksPermissions';

export type CalendarRights = {
  canAddAppointments: boolean;
  canAddTasks: boolean;
  canAddBlockedTimes: boolean;
  /** Without it, new time without appointments is the viewer's own. */
  canBlockOthers: boolean;
  tasks: TasksPermissions | null;
};

export const NO_RIGHTS: CalendarRights = {
  canAddAppointments: false,
  canAddTasks: false,
  canAddBlockedTimes: false,
  canBlockOthers: false,
  tasks: null,
};

/** What the viewer may do in the open clinic's calendar, for code outside of components. */
export const calendarRights$ = observable<CalendarRights>(NO_RIGHTS);

/** Whether a task may be moved and deleted, by whoever is to do it. */
export const taskGatesOf = (assigneeMembershipId: string | null) => {
  const tasks = calendarRights$.tasks.peek();
  return tasks
    ? taskBucketGates(tasks, assigneeMembershipId, viewerMemberId$.peek())
    : { canEdit: false, canDelete: false };
};
