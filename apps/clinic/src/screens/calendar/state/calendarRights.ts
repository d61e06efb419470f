import { observable } from '@legendapp/state';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { type TasksPermissions, taskBucketGates } from '#/records/tasks/tasksPermissions';

export type CalendarRights = {
  canAddAppointments: boolean;
  canAddTasks: boolean;
  canAddBlockedTimes: boolean;
  /** Whether the viewer may block the time of others. Without it, a new blocked time is their own. */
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

/** The viewer's rights in the open clinic's calendar, for code outside of components. */
export const calendarRights$ = observable<CalendarRights>(NO_RIGHTS);

/** Whether the viewer may edit and delete a task with this assignee. */
export const taskGatesOf = (assigneeMembershipId: string | null) => {
  const tasks = calendarRights$.tasks.peek();
  return tasks
    ? taskBucketGates(tasks, assigneeMembershipId, viewerMemberId$.peek())
    : { canEdit: false, canDelete: false };
};
