/*
 * Turns the start and duration in the appointment form into a candidate, asks for the scheduling
 * context around it, and returns a function that gives the note for one doctor. The context is
 * requested with no particular doctor, so the same one serves each doctor the function is called
 * for.
 */
import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useIsPainted } from '#/components/useIsPainted';
import type { PlainDate, PlainTime } from '#/utils/plainDates';
import { toCandidate } from '../scheduling/context/toCandidate';
import { DAYS_AFTER_CHOSEN, useSchedulingContext } from '../scheduling/context/useSchedulingContext';
import { doctorNoteAt } from '../scheduling/doctorNoteAt';
import { schedulingConfig$ } from '../scheduling/preferences/schedulingConfig';
import { minutesOf, startPartsToISO } from './appointmentValues';

/** Says of each doctor why they can't take the patient at the time in the form, in a word or two. */
export const useDoctorNotes = () => {
  const id = useFormValue<string>('id');
  const date = useFormValue<PlainDate>('starts_at_date');
  const time = useFormValue<PlainTime>('starts_at_time');
  const duration_hours = useFormValue<number>('duration_hours');
  const duration_minutes = useFormValue<number>('duration_minutes');
  const startsAtISO = startPartsToISO(date, time);
  const durationMinutes = minutesOf({ duration_hours, duration_minutes });
  const candidate = useMemo(
    () => toCandidate({ id, startsAtISO, durationMinutes }),
    [id, startsAtISO, durationMinutes],
  );
  const isPainted = useIsPainted();
  const { ctx } = useSchedulingContext({
    anchorMs: (isPainted && candidate?.startsAt) || null,
    doctorId: null,
    daysAfter: DAYS_AFTER_CHOSEN,
    considerations: useValue(schedulingConfig$.considerations),
  });
  return (doctor: { id: string; disabled_at: string | null }) => {
    // Comes before the check for a candidate, so a disabled doctor has this note even while no
    // time is chosen.
    if (doctor.disabled_at) return 'غادر العيادة';
    // Undefined also while the candidate or the context is missing, so the lack of a note doesn't
    // prove that the doctor is free.
    return candidate && ctx ? doctorNoteAt(candidate, ctx, doctor.id) : undefined;
  };
};
