import { observable } from '@legendapp/state';
import { userSetting$ } from '#/library/storage/userSetting';
import { NO_SCHEDULE, type WorkScheduleState } from './workSchedule';

export type WorkScheduleMember = { userId: string | null; name: string };

/** The hours that the calendar shows: the clinic's, or when one member works in it. */
export const workSchedule$ = observable<WorkScheduleState>(NO_SCHEDULE);
/** Whose hours they are; null for the clinic's. */
export const workScheduleMember$ = observable<WorkScheduleMember | null>(null);

/** Whether days on which nobody works are left out. */
export const hideOffDays$ = userSetting$('calendar.weekView.hideOffDays', false);
/** Whether the hours before and after work are left out. */
export const hideOffHours$ = userSetting$('calendar.weekView.hideOffHours', false);
