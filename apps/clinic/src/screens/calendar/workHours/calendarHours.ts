import { observable } from '@legendapp/state';
import { userSetting$ } from '#/library/storage/userSetting';
import { NO_SCHEDULE, type WorkScheduleState } from './workSchedule';

export type WorkScheduleMember = { userId: string | null; name: string };

/** The working hours that the calendar shows: the clinic's, or those of one member in it. */
export const workSchedule$ = observable<WorkScheduleState>(NO_SCHEDULE);
/** The member whose hours these are; null for the clinic's. */
export const workScheduleMember$ = observable<WorkScheduleMember | null>(null);

/** Whether non-working days are hidden. */
export const hideOffDays$ = userSetting$('calendar.weekView.hideOffDays', false);
/** Whether the hours before and after work are hidden. */
export const hideOffHours$ = userSetting$('calendar.weekView.hideOffHours', false);
