import { subjectPrefix } from '#/records/schedules/week/scheduleWeek';

/** The form's path to a day in the week of a subject. */
export const dayPath = (subjectIndex: number, dayIndex: number) => `${subjectPrefix(subjectIndex)}.days[${dayIndex}]`;
