import { subjectPrefix } from '#/records/schedules/week/scheduleWeek';

/** Where the form keeps a day of somebody's week. */
export const dayPath = (subjectIndex: number, dayIndex: number) => `${subjectPrefix(subjectIndex)}.days[${dayIndex}]`;
