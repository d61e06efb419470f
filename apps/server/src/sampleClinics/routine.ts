import { LAST_DAY } from './calendar.ts';
import type { BlockedTime, Task } from './content/clinic.ts';
import { HOLIDAYS, LEAVES, MEETINGS, ROUTINE_TASKS } from './content/daily.ts';
import type { Draft } from './draft.ts';

const WEEK = 7;
/** Before anybody is treated. */
const MEETING = [9 * 60, 9 * 60 + 45] as const;

/** All days of the clinic on which something falls that comes about every so many days. */
const daysEvery = ({ aside, firstDay }: Draft, days: number): number[] => {
  const found: number[] = [];
  for (let day = firstDay + aside.whole(1, days); day <= LAST_DAY; day += aside.whole(days / 2, days * 1.5)) {
    found.push(Math.floor(day));
  }
  return found;
};

/** Each doctor's leave and weekly meeting, and the clinic's holidays. */
export const yearsOfAbsence = (draft: Draft, doctorCount: number): BlockedTime[] => {
  const { aside, firstDay } = draft;
  const holidays = daysEvery(draft, 90).map((day) => ({ day, days: aside.whole(1, 2), reason: aside.pick(HOLIDAYS) }));
  const ofDoctors = Array.from({ length: doctorCount }, (_, doctor) => {
    const meetings: BlockedTime[] = [];
    for (let day = firstDay + 1 + (doctor % 5); day <= LAST_DAY; day += WEEK) {
      meetings.push({ doctor, day, hours: MEETING, reason: aside.pick(MEETINGS) });
    }
    const leaves = daysEvery(draft, 180).map((day) => ({
      doctor,
      day,
      days: aside.whole(1, 6),
      reason: aside.pick(LEAVES),
    }));
    return [...meetings, ...leaves];
  });
  return [...holidays, ...ofDoctors.flat()];
};

/** Tasks are written down so many days ahead, and some are left undone for as long. */
const TASK_DAYS = 20;
const LEFT_SHARE = 0.3;

/** Some a day, nearly all of them done by now. */
export const yearsOfTasks = (draft: Draft): Task[] => {
  const { aside, firstDay } = draft;
  const tasks: Task[] = [];
  for (let day = firstDay + 1; day < TASK_DAYS; day++) {
    for (let left = aside.whole(0, 4); left > 0; left--) {
      const isOpen = day > 0 || (day > -TASK_DAYS && aside.chance(LEFT_SHARE));
      tasks.push({
        ...aside.pick(ROUTINE_TASKS),
        day,
        ...(aside.chance(0.5) && { minutes: aside.whole(10, 19) * 60 }),
        ...(!isOpen && { isDone: true as const }),
      });
    }
  }
  return tasks;
};
