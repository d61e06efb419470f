import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import type { ScheduleSubject } from '#/records/schedules/week/scheduleWeek';

const NONE: readonly ScheduleSubject[] = [];

/** All subjects whose hours the surrounding form holds, as they are edited. */
export const useSubjects = () => useFormValue<readonly ScheduleSubject[]>('subjects') ?? NONE;
