import { addDays, startOfDay } from 'date-fns';
import { minuteOfClock } from '#/library/locale/timeOfDayTexts';
import { PRAYER_NAMES, type PrayerKind } from '#/records/schedules/prayerTimes/prayerBlock';
import { prayerBlocksInRange } from '#/records/schedules/prayerTimes/prayerBlocks';
import type { PrayerLocation } from '#/records/schedules/prayerTimes/prayerLocation';

/** The names of prayers as labels of their own; those in `PRAYER_NAMES` follow the word "صلاة". */
const LABELS: Readonly<Record<PrayerKind, string>> = { ...PRAYER_NAMES, jumuah: 'صلاة الجمعة' };

type PrayerLine = {
  kind: PrayerKind;
  label: string;
  startsAt: number;
  /** The wall-clock time in minutes, which isn't the time since midnight when summer time begins or ends that day. */
  minute: number;
};

/** The prayers that begin on a day in local time. */
export const prayerLinesOf = (location: PrayerLocation, day: Date): PrayerLine[] => {
  const start = startOfDay(day).getTime();
  const end = startOfDay(addDays(day, 1)).getTime();
  return prayerBlocksInRange(location, start, end)
    .filter(({ startsAt }) => startsAt >= start)
    .map(({ kind, startsAt }) => ({ kind, label: LABELS[kind], startsAt, minute: minuteOfClock(new Date(startsAt)) }));
};
