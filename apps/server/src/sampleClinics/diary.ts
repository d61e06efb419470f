import { LAST_DAY } from './calendar.ts';
import type { Week } from './content/clinic.ts';
import type { Draft } from './draft.ts';

export type Slot = { day: number; minute: number };
export type Absence = { day: number; from: number; to: number };

/** When a doctor is free: each day fills from its first hour on, and no two visits meet. */
export const makeDiary = (
  { calendar, random }: Draft,
  hours: Week,
  absences: readonly Absence[],
  /** How many visits there are on a day at most. */
  visitsOn: (day: number) => number,
) => {
  const days = new Map<number, { free: number; left: number }>();

  /** The next free time on that day; undefined when it is full. */
  const bookOn = (day: number, minutes: number): Slot | undefined => {
    const known = days.get(day) ?? { free: 0, left: visitsOn(day) };
    days.set(day, known);
    if (known.left <= 0) return undefined;
    for (const [opens, closes] of hours[calendar.weekday(day)] ?? []) {
      let minute = Math.max(known.free, opens);
      const absence = absences.find((it) => it.day === day && minute < it.to && minute + minutes > it.from);
      if (absence) minute = absence.to;
      if (minute + minutes > closes) continue;
      known.free = minute + minutes + random.pick([0, 0, 15, 30]);
      known.left -= 1;
      return { day, minute };
    }
    return undefined;
  };

  return {
    bookOn,
    /** The first free time from that day on that suits, as far as the clinic plans ahead. */
    bookFrom: (from: number, minutes: number, suits: (day: number) => boolean): Slot | undefined => {
      for (let day = from; day <= LAST_DAY; day++) {
        const slot = suits(day) ? bookOn(day, minutes) : undefined;
        if (slot) return slot;
      }
      return undefined;
    },
  };
};

export type Diary = ReturnType<typeof makeDiary>;
