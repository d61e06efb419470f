import type { ScheduleSubject } from '../../week/scheduleWeek';

export const subjectKind = ({ memberId }: ScheduleSubject) => (memberId === null ? 'clinic' : 'member');

export const CLOSED_LABEL = { clinic: 'العيادة مغلقة', member: 'إجازة في هذا اليوم' };
export const OPEN_LABEL = { clinic: 'العيادة مفتوحة', member: 'يداوم في هذا اليوم' };
