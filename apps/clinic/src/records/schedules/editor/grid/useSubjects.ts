import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import type { ScheduleSubject } from '#/records/schedules/week/scheduleWeek';

const NONE: readonly ScheduleSubject[] = [];

/** Everybody whose hours the form around this holds, as they are edited. */
export const useSubjects = () => useFormValue<readonly ScheduleSubject[]>('subjects') ?? NONE;
