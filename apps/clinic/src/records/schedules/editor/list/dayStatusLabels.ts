import type { ScheduleSubject } from '#/records/schedules/week/scheduleWeek';

const CLINIC = { closed: 'العيادة مغلقة', open: 'العيادة مفتوحة' };
const MEMBER = { closed: 'إجازة في هذا اليوم', open: 'يداوم في هذا اليوم' };

/** What a day without hours is called, and one with hours: a clinic is closed then, a member is off. */
export const dayStatusLabelsOf = ({ memberId }: ScheduleSubject) => (memberId === null ? CLINIC : MEMBER);
export type DayStatusLabels = typeof CLINIC;
