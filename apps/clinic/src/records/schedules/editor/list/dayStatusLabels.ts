import type { ScheduleSubject } from '#/records/schedules/week/scheduleWeek';

const CLINIC = { closed: 'العيادة مغلقة', open: 'العيادة مفتوحة' };
const MEMBER = { closed: 'إجازة في هذا اليوم', open: 'يداوم في هذا اليوم' };

/** What it means that there are no hours on a day, or some. */
export const dayStatusLabelsOf = ({ memberId }: ScheduleSubject) => (memberId === null ? CLINIC : MEMBER);
export type DayStatusLabels = typeof CLINIC;
