import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import {
  getPrayerTimes,
  PRAYERS,
  type Prayer,
  type PrayerTimesOfDay,
  TimetableUnavailableError,
} from '@quorvelane/prayer-times/core';
import { Temporal } from '#/utils/plainDates';
import type { PrayerBlock } from './prayerBlock';
import type { PrayerLocation } from './prayerLocation';

export const PRAYER_BLOCK_MINUTES = 20;
export const JUMUAH_BLOCK_MINUTES = 60;

const FRIDAY = 5;
const FURTHEST_BEHIND_UTC_MS = 12 * HOUR_MS;
const FURTHEST_AHEAD_OF_UTC_MS = 14 * HOUR_MS;

const MOST_KNOWN_DAYS = 1000;

const isPrayed = (prayer: Prayer): prayer is Exclude<Prayer, 'sunrise'> => prayer !== 'sunrise';
const BLOCKED_PRAYERS = PRAYERS.filter(isPrayed);

const knownDays = new Map<string, readonly PrayerBlock[]>();

const timesOn = ({ timetable, ...place }: PrayerLocation, date: Temporal.PlainDate): PrayerTimesOfDay =>
  getPrayerTimes(date, place, {
    ...place,
    timetables: {
      months: (country, cityIndex) =>
        timetable?.country === country && timetable.cityIndex === cityIndex ? timetable.months : undefined,
    },
  });

const calculateBlocks = (location: PrayerLocation, isoDate: string): PrayerBlock[] => {
  const date = Temporal.PlainDate.from(isoDate);
  const times = timesOn(location, date);
  return BLOCKED_PRAYERS.map((prayer) => {
    const isJumuah = prayer === 'dhuhr' && date.dayOfWeek === FRIDAY;
    const startsAt = times[prayer].epochMilliseconds;
    const minutes = isJumuah ? JUMUAH_BLOCK_MINUTES : PRAYER_BLOCK_MINUTES;
    return { kind: isJumuah ? 'jumuah' : prayer, startsAt, endsAt: startsAt + minutes * MINUTE_MS };
  });
};

/** The prayers of a local date ("2026-12-25"); none where the sun does not rise or set. */
export const prayerBlocksOnDate = (location: PrayerLocation, date: string): readonly PrayerBlock[] => {
  const { country, timeZone, latitude, longitude, timetable } = location;
  const key = [country, timeZone, `${latitude},${longitude}`, timetable?.id ?? 'calculated', date].join('|');
  const known = knownDays.get(key);
  if (known) return known;
  let blocks: readonly PrayerBlock[] = [];
  try {
    blocks = calculateBlocks(location, date);
  } catch (error) {
    // Not cached, since the timetable may arrive later.
    if (error instanceof TimetableUnavailableError) return [];
    if (!(error instanceof RangeError)) throw error;
  }
  if (knownDays.size >= MOST_KNOWN_DAYS) knownDays.clear();
  knownDays.set(key, blocks);
  return blocks;
};

/** All prayers that overlap a span of time, in epoch milliseconds. */
export const prayerBlocksInRange = (location: PrayerLocation, start: number, end: number): PrayerBlock[] => {
  // A search for free times calls this hundreds of times, so it takes all days that the span can touch in any zone:
  // that is faster than finding those of this zone. A prayer of the evening before may reach into the span.
  const first = Math.floor((start - FURTHEST_BEHIND_UTC_MS) / DAY_MS) - 1;
  const last = Math.floor((end + FURTHEST_AHEAD_OF_UTC_MS) / DAY_MS);
  const blocks: PrayerBlock[] = [];
  for (let day = first; day <= last; day++) {
    for (const block of prayerBlocksOnDate(location, new Date(day * DAY_MS).toISOString().slice(0, 10))) {
      if (block.startsAt < end && block.endsAt > start) blocks.push(block);
    }
  }
  return blocks;
};
