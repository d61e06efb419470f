import { MINUTE_MS } from '@quorvelane/domain/durations';
import { useDeferredValue, useMemo, useState } from 'react';
import { dayBounds, localDayOf } from '#/records/schedules/openWindows';
import { isConsidered, type SchedulingConsiderations } from '../schedulingConfig';
import type { SchedulingContext, SlotCandidate, SlotSuggestion, SuggestionMode } from '../schedulingContext';
import { type PreferredPeriods, suggestDaysAtTime, suggestSlots, suggestTimesOnDay } from '../suggestSlots';
import { resolveTimeZone } from './resolveTimeZone';
import { useSchedulingContext } from './useSchedulingContext';

export type SuggestedStartResult = {
  /** The start of the best suggestion. */
  startISO: string | null;
  isReady: boolean;
  suggestions: readonly SlotSuggestion[];
  mode: SuggestionMode;
  /** Identifies what was asked for. It doesn't change as time passes, or when colleagues book appointments. */
  question: string;
};

type Options = {
  enabled: boolean;
  /** A moment on the first day that is searched. */
  anchorDay: Date | null | undefined;
  /** How many days after `anchorDay` are searched, too. */
  daysAfter?: number;
  durationMinutes?: number;
  /** The doctor's membership. */
  doctorId?: string | null;
  chairId?: string | null;
  patientId?: string | null;
  /** A moment on the date that is set already. */
  fixedDateMs?: number | null;
  /** The time that is set already, in minutes after midnight. */
  fixedTimeMinutes?: number | null;
  considerations?: Partial<SchedulingConsiderations>;
  preferred?: PreferredPeriods;
  paused?: boolean;
};

const DAYS_AFTER = 7;
const DURATION_MINUTES = 60;
const LIMIT = 6;
const DAYTIME = { start: 9 * 60, end: 18 * 60 };
const NOT_READY: SuggestedStartResult = {
  startISO: null,
  isReady: false,
  suggestions: [],
  mode: 'datetimes',
  question: '',
};

export const suggestionStartISO = ({ start }: SlotSuggestion): string => new Date(start).toISOString();

type Question = {
  candidate: SlotCandidate;
  ctx: SchedulingContext;
  daysAfter: number;
  fixedDateMs: number | null;
  fixedTimeMinutes: number | null;
  preferred?: PreferredPeriods;
};

/** Prefers the daytime, for clinics without opening hours: there midnight is free as well, but nobody means that. */
const inDaytime = ({ patient, doctor = null }: PreferredPeriods = {}): PreferredPeriods => ({
  patient,
  doctor: { start: Math.max(DAYTIME.start, doctor?.start ?? 0), end: doctor?.end ?? DAYTIME.end },
});

const answer = ({ ctx, ...asked }: Question): SuggestedStartResult => {
  const { candidate, daysAfter, fixedDateMs, fixedTimeMinutes } = asked;
  const hasHours = ctx.workSchedules.length > 0 && isConsidered(ctx.considerations, 'organizationSchedule');
  const preferred = hasHours ? asked.preferred : inDaytime(asked.preferred);
  const window = { anchorDay: localDayOf(candidate.startsAt, ctx.timeZone), daysAfter };
  const [mode, suggestions]: [SuggestionMode, SlotSuggestion[]] =
    fixedTimeMinutes !== null
      ? ['dates', suggestDaysAtTime(candidate, ctx, fixedTimeMinutes, { window, limit: LIMIT })]
      : fixedDateMs !== null
        ? ['times', suggestTimesOnDay(candidate, ctx, fixedDateMs, { limit: LIMIT, preferred })]
        : ['datetimes', suggestSlots(candidate, ctx, { window, limit: LIMIT, preferred })];
  const best = suggestions.reduce<SlotSuggestion | undefined>(
    (former, one) => (former && (former.score ?? 0) >= (one.score ?? 0) ? former : one),
    undefined,
  );
  const question = JSON.stringify([asked, ctx.considerations]);
  return { startISO: best ? suggestionStartISO(best) : null, isReady: true, suggestions, mode, question };
};

/** Free times from a day on. Deferred, so that typing is not delayed. */
export const useSuggestedAppointmentStart = ({
  enabled,
  anchorDay,
  daysAfter = DAYS_AFTER,
  durationMinutes = DURATION_MINUTES,
  doctorId = null,
  chairId = null,
  patientId = null,
  fixedDateMs = null,
  fixedTimeMinutes = null,
  considerations,
  preferred,
  paused = false,
}: Options): SuggestedStartResult => {
  const [deviceZone] = useState(resolveTimeZone);
  const anchor = enabled && anchorDay ? anchorDay.getTime() : null;
  const anchorStart = anchor === null ? null : dayBounds(localDayOf(anchor, deviceZone), deviceZone).start;
  // With only the date set, that day is searched. A set time is looked for from the anchor on, whatever the date.
  const isOnOneDate = fixedDateMs !== null && fixedTimeMinutes === null;
  const { ctx } = useSchedulingContext({
    anchorMs: anchorStart !== null && isOnOneDate ? fixedDateMs : anchorStart,
    doctorId,
    // The next day is needed, too, since an appointment may end after midnight.
    daysAfter: isOnOneDate ? 1 : DAYS_AFTER,
    considerations,
  });
  const question = useDeferredValue(
    useMemo((): Question | null => {
      if (anchorStart === null || !ctx || paused) return null;
      const endsAt = anchorStart + durationMinutes * MINUTE_MS;
      const candidate = { startsAt: anchorStart, endsAt, patientId, doctorId, chairId, excludeAppointmentId: null };
      return { candidate, ctx, daysAfter, fixedDateMs, fixedTimeMinutes, preferred };
    }, [
      anchorStart,
      ctx,
      paused,
      durationMinutes,
      patientId,
      doctorId,
      chairId,
      daysAfter,
      fixedDateMs,
      fixedTimeMinutes,
      preferred,
    ]),
    null,
  );
  return useMemo(() => (question ? answer(question) : NOT_READY), [question]);
};
