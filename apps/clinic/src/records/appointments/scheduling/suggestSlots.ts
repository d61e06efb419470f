/*
 * Searches for times at which an appointment could take place. The searches turn a window into a
 * range and let `findRoom` keep the gaps in which the candidate fits; they differ in the starts
 * they try there: the beginning of a gap, whole hours, steps within a day, or one clock time on
 * each day. Whatever they return keeps the candidate's length and comes in the order of time.
 * Where there is a choice to make, `scoreSlot` ranks the starts and `takeBest` picks among them.
 */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { Interval } from '#/records/schedules/interval';
import { isWithinOneOf } from '#/records/schedules/intervals';
import { dayBounds, localDateToInstantMs, localDayOf, localDaysOf } from '#/records/schedules/openWindows';
import type { MinuteRange } from './dayPeriods';
import { computeFreeGaps, resolveRange, type SearchWindow } from './freeGaps';
import { evaluateSlot } from './rules';
import type { SchedulingContext, SlotCandidate, SlotSuggestion } from './schedulingContext';

export type PreferredPeriods = { patient?: MinuteRange | null; doctor?: MinuteRange | null };

const DEFAULT_LIMIT = 5;

/** A preferred part of the day is worth waiting eight days for, a time without a warning five. */
export const RANK_WEIGHTS = { patientPeriod: 100, doctorPeriod: 100, earlinessPerDay: 12, warningPenalty: 60 } as const;

/**
 * The minutes that have passed since midnight. On a day on which the clocks change, they differ from the clock time.
 */
export const localMinuteOfDay = (instant: number, timeZone: string): number =>
  Math.round((instant - dayBounds(localDayOf(instant, timeZone), timeZone).start) / MINUTE_MS);

/**
 * Higher is better, and the result may be negative. A start 36 hours after `rangeStart` in the
 * patient's period, without warnings, gets 100 − 12 × 1.5 = 82. A start before the range is not
 * rewarded.
 */
export const scoreSlot = (
  start: number,
  warningCount: number,
  rangeStart: number,
  timeZone: string,
  { patient, doctor }: PreferredPeriods = {},
): number => {
  const minute = localMinuteOfDay(start, timeZone);
  // The end is exclusive, so a start on the border of two periods belongs to the later one only.
  const isIn = (period: MinuteRange | null | undefined) => !!period && period.start <= minute && minute < period.end;
  return (
    (isIn(patient) ? RANK_WEIGHTS.patientPeriod : 0) +
    (isIn(doctor) ? RANK_WEIGHTS.doctorPeriod : 0) -
    RANK_WEIGHTS.earlinessPerDay * Math.max(0, (start - rangeStart) / DAY_MS) -
    RANK_WEIGHTS.warningPenalty * warningCount
  );
};

type Scored = SlotSuggestion & { score: number };

const lengthOf = (candidate: SlotCandidate) => candidate.endsAt - candidate.startsAt;

/**
 * The length is kept in elapsed milliseconds, even if the clocks change during the appointment.
 */
const movedTo = (candidate: SlotCandidate, start: number): Interval => ({ start, end: start + lengthOf(candidate) });

/**
 * Every conflict counts, whether its severity is `block` or `warn`. The rest of the candidate is
 * passed on, so the appointment being edited stays excluded.
 */
const countWarnings = (candidate: SlotCandidate, context: SchedulingContext, { start, end }: Interval) =>
  evaluateSlot({ ...candidate, startsAt: start, endsAt: end }, context).length;

/** The free gaps that are long enough. */
const findRoom = (candidate: SlotCandidate, context: SchedulingContext, range: Interval): Interval[] => {
  const length = lengthOf(candidate);
  // Written as a negation so that `NaN` is turned away together with zero and negative lengths.
  if (!(length > 0)) return [];
  return computeFreeGaps(candidate, context, range).filter(({ start, end }) => end - start >= length);
};

/** The best ones, in the order of time. */
const takeBest = (suggestions: readonly Scored[], limit: number): Scored[] =>
  [...suggestions]
    .sort((a, b) => b.score - a.score || a.start - b.start)
    .slice(0, limit)
    .sort((a, b) => a.start - b.start);

type Options = { window?: SearchWindow; limit?: number };
type RankedOptions = Options & { preferred?: PreferredPeriods };

/** Free times near the candidate: the beginning of each gap that is long enough. */
export const findAlternatives = (
  candidate: SlotCandidate,
  context: SchedulingContext,
  { window = {}, limit = DEFAULT_LIMIT }: Options = {},
): SlotSuggestion[] =>
  findRoom(candidate, context, resolveRange(candidate, context, window))
    .slice(0, limit)
    .map((gap) => {
      const slot = movedTo(candidate, gap.start);
      return { ...slot, warningCount: countWarnings(candidate, context, slot) };
    });

/** The best whole hour of each day. */
export const suggestSlots = (
  candidate: SlotCandidate,
  context: SchedulingContext,
  { window = {}, limit = DEFAULT_LIMIT, preferred }: RankedOptions = {},
): SlotSuggestion[] => {
  const range = resolveRange(candidate, context, window);
  const room = findRoom(candidate, context, range);
  const bestOfDays = localDaysOf(range, context.timeZone).flatMap((day) => {
    const free: Scored[] = [];
    // Steps of elapsed time between the day's own bounds, so a day of 23 or 25 hours gets as many
    // starts.
    for (let start = day.start; start < day.end; start += HOUR_MS) {
      const slot = movedTo(candidate, start);
      // The whole slot must fit into one gap. This also drops the hours of the day that lie
      // outside the range, such as those already past.
      if (!isWithinOneOf(room, slot)) continue;
      const warningCount = countWarnings(candidate, context, slot);
      const score = scoreSlot(start, warningCount, range.start, context.timeZone, preferred);
      free.push({ ...slot, warningCount, score });
    }
    // Keeping one start per day before the limit applies spreads the suggestions over several
    // days; among equal scores the earliest wins.
    return takeBest(free, 1);
  });
  return takeBest(bestOfDays, limit);
};

type TimesOptions = { limit?: number; stepMinutes?: number; preferred?: PreferredPeriods };

/** The best free times of a day. An appointment may end after midnight. */
export const suggestTimesOnDay = (
  candidate: SlotCandidate,
  context: SchedulingContext,
  dayInstant: number,
  { limit = DEFAULT_LIMIT, stepMinutes = 60, preferred }: TimesOptions = {},
): SlotSuggestion[] => {
  const { timeZone } = context;
  const anchorDay = localDayOf(dayInstant, timeZone);
  const range = resolveRange(candidate, context, { anchorDay });
  if (range.end <= range.start) return [];
  const midnight = dayBounds(anchorDay, timeZone).start;
  // At least one minute, since a step of zero would keep the loop below from ever advancing.
  const step = Math.max(1, stepMinutes) * MINUTE_MS;
  // The range is widened by the length of the appointment, so that a start at 23:00 lasting 90
  // minutes finds room until 00:30. The loop still admits only starts before the end of the day
  // itself.
  const free = findRoom(candidate, context, { start: range.start, end: range.end + lengthOf(candidate) }).flatMap(
    (gap) => {
      const starts: Scored[] = [];
      // Rounds up to the grid that is counted from midnight, not from the gap: with steps of 60
      // minutes, a gap from 10:10 first gives 11:00.
      const first = midnight + Math.ceil((gap.start - midnight) / step) * step;
      for (let start = first; start < range.end && start + lengthOf(candidate) <= gap.end; start += step) {
        // No warnings are counted here: this relies on `computeFreeGaps` leaving out everything
        // that `evaluateSlot` would report.
        const score = scoreSlot(start, 0, range.start, timeZone, preferred);
        starts.push({ ...movedTo(candidate, start), warningCount: 0, score });
      }
      return starts;
    },
  );
  return takeBest(free, limit);
};

/** The first days on which the time is free that the clocks show at that minute of the day. */
export const suggestDaysAtTime = (
  candidate: SlotCandidate,
  context: SchedulingContext,
  minuteOfDay: number,
  { window = {}, limit = DEFAULT_LIMIT, preferred }: RankedOptions = {},
): SlotSuggestion[] => {
  if (!Number.isFinite(minuteOfDay)) return [];
  const { timeZone } = context;
  const range = resolveRange(candidate, context, window);
  const room = findRoom(candidate, context, range);
  // The instant is worked out anew for each day from its date, so 600 means ten by the clock even
  // if an hour was skipped that night. The limit takes the earliest free days; the score is added
  // afterwards and does not affect the choice.
  return localDaysOf(range, timeZone)
    .map(({ start }) => movedTo(candidate, localDateToInstantMs(localDayOf(start, timeZone), minuteOfDay, timeZone)))
    .filter((slot) => isWithinOneOf(room, slot))
    .slice(0, limit)
    .map((slot) => ({
      ...slot,
      warningCount: 0,
      score: scoreSlot(slot.start, 0, range.start, timeZone, preferred),
    }));
};
