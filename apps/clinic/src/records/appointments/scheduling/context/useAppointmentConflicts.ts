/*
 * Checks the time in the form against the scheduling rules and, if something is in its way, looks
 * for free times near it. The form's fields become a candidate, whose start and doctor decide
 * which data is loaded. Candidate and data are then deferred as one question, from which the
 * answer is computed.
 */
import { useDeferredValue, useMemo } from 'react';
import { localDayOf } from '#/records/schedules/openWindows';
import { evaluateSlot } from '../rules';
import type { SchedulingConsiderations } from '../schedulingConfig';
import type { RuleConfig, SchedulingConflict, SlotSuggestion } from '../schedulingContext';
import { findAlternatives } from '../suggestSlots';
import { type AppointmentSlotInput, toCandidate } from './toCandidate';
import { DAYS_AFTER_CHOSEN, useSchedulingContext } from './useSchedulingContext';

export type AppointmentConflictsResult = {
  conflicts: readonly SchedulingConflict[];
  /** Free times close by; none if there are no conflicts. */
  alternatives: readonly SlotSuggestion[];
  isReady: boolean;
  /** Whether the conflicts of what is in the form now are still being computed. */
  isPending: boolean;
};

type Options = { considerations?: Partial<SchedulingConsiderations>; ruleConfig?: RuleConfig };

const NOT_READY: AppointmentConflictsResult = { conflicts: [], alternatives: [], isReady: false, isPending: false };

/** The conflicts of the time in the form. Deferred, so that typing is not delayed. */
export const useAppointmentConflicts = (
  slot: AppointmentSlotInput,
  { considerations, ruleConfig }: Options = {},
): AppointmentConflictsResult => {
  const { startsAtISO, durationMinutes, patientId, doctorId, chairId, id } = slot;
  // Depends on the single fields, since callers may pass a new `slot` object on each render.
  const candidate = useMemo(
    () => toCandidate({ startsAtISO, durationMinutes, patientId, doctorId, chairId, id }),
    [startsAtISO, durationMinutes, patientId, doctorId, chairId, id],
  );
  const { ctx, timeZone } = useSchedulingContext({
    anchorMs: candidate?.startsAt ?? null,
    doctorId: candidate?.doctorId ?? null,
    daysAfter: DAYS_AFTER_CHOSEN,
    ruleConfig,
    considerations,
  });
  // Kept in one object, so that a deferred render never pairs a new time with the data of an
  // earlier one.
  const asked = useMemo(() => candidate && ctx && { candidate, ctx, timeZone }, [candidate, ctx, timeZone]);
  const question = useDeferredValue(asked, null);
  // Also true while the data is loading. Without a valid candidate there is nothing to wait for.
  const isPending = candidate !== null && (!asked || question !== asked);
  const answer = useMemo(() => {
    if (!question) return NOT_READY;
    const { candidate, ctx, timeZone } = question;
    const conflicts = evaluateSlot(candidate, ctx);
    // Searches the same days that were loaded, as bookings beyond them are unknown.
    const window = { anchorDay: localDayOf(candidate.startsAt, timeZone), daysAfter: DAYS_AFTER_CHOSEN };
    const alternatives = conflicts.length > 0 ? findAlternatives(candidate, ctx, { window }) : [];
    return { ...NOT_READY, conflicts, alternatives, isReady: true };
  }, [question]);
  return useMemo(() => ({ ...answer, isPending }), [answer, isPending]);
};
