import { addDays, startOfDay } from 'date-fns';
import { minuteOfClock } from '#/library/locale/timeOfDayTexts';
import { PRAYER_NAMES, type PrayerKind } from '#/records/schedules/prayerTimes/prayerBlock';
import { prayerBlocksInRange } from '#/records/schedules/prayerTimes/prayerBlocks';
import type { PrayerLocation } from '#/records/schedules/prayerTimes/prayerLocation';

/** They stand alone. */
const LABELS: Readonly<Record<PrayerKind, string>> = { ...PRAYER_NAMES, jumuah: 'صلاة الجمعة' };

export type PrayerLine = {
  kind: PrayerKind;
  label: string;
  startsAt: number;
  /** As the clocks show it: on a day when they change, that is not how long after midnight it is. */
  minute: number;
};

/** The prayers that begin on a day of this device. */
export const prayerLinesOf = (location: PrayerLocation, day: Date): PrayerLine[] => {
  const start = startOfDay(day).getTime();
  const end = startOfDay(addDays(day, 1)).getTime();
  return prayerBlocksInRange(location, start, end)
    .filter(({ startsAt }) => startsAt >= start)
    .map(({ kind, startsAt }) => ({ kind, label: LABELS[kind], startsAt, minute: minuteOfClock(new Date(startsAt)) }));
};
