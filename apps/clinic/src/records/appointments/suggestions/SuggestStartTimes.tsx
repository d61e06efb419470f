import { useValue } from '@legendapp/state/react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { useToday } from '#/components/dates/useToday';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { createLastMounted } from '#/components/layers/createLastMounted';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { isSameContent } from '#/utils/isSameContent';
import { plainDateToDate } from '#/utils/plainDates';
import { minutesOf } from '../form/appointmentValues';
import { useSuggestedAppointmentStart } from '../scheduling/context/useSuggestedAppointmentStart';
import { dayPeriodMinutes } from '../scheduling/dayPeriods';
import { useDoctorDayPeriodPref, usePatientDayPeriodPref } from '../scheduling/preferences/dayPeriodPreferences';
import { schedulingConfig$ } from '../scheduling/preferences/schedulingConfig';
import type { DayPeriod } from '../scheduling/schedulingConfig';
import { useAreBookingsKnown } from '../useAreBookingsKnown';
import { daysAfterAnchor, resolveAnchorPreset } from './anchorPresets';
import { startAt } from './startMemory';
import {
  areBookingsArriving$,
  areSuggestionsShown$,
  emptySuggestions,
  startSuggestions$,
  suggestionAnchorDay$,
  suggestionAnchorKey$,
} from './suggestionState';
import { useStartMemory } from './useStartMemory';

type Props = {
  /** The day from which on times are suggested; today if it is missing or has passed. */
  anchorDay?: Date | null;
  /** Whether the best suggestion is written into the form, until the user sets a start. */
  autoSuggestStartTime?: boolean;
};

const openForms = createLastMounted();

/**
 * Draws nothing: finds the times that are suggested in the appointment's form within which it stands. If several forms
 * are open, only the last one gets suggestions.
 */
export function SuggestStartTimes({ anchorDay, ...props }: Props) {
  const memory = useStartMemory();
  const today = plainDateToDate(useToday());
  // Both stay as they were when the form was opened: from another day on, another start would take the place of the one
  // that the caller was told. The calendar behind the form shows other days once a phone is turned.
  const [opened] = useState({ anchorDay, today });
  return openForms.useIsLast() && <Suggest {...props} {...opened} memory={memory} />;
}

function Suggest({
  anchorDay,
  today,
  autoSuggestStartTime = false,
  memory,
}: Props & { today: Date; memory: ReturnType<typeof useStartMemory> }) {
  const patientId = useFormValue<string>('patient_profile_id') || null;
  const doctorId = useFormValue<string>('assigned_organization_member_id') || null;
  const chairId = useFormValue<string>('assigned_chair_id') || null;
  const duration_hours = useFormValue<number>('duration_hours');
  const duration_minutes = useFormValue<number>('duration_minutes');
  const { setByUser, apply } = memory;
  const { date, time } = setByUser;

  useEffect(() => emptySuggestions, []);
  const areBookingsKnown = useAreBookingsKnown();
  useEffect(() => areBookingsArriving$.set(!areBookingsKnown), [areBookingsKnown]);
  useStoredDayPeriods(patientId, doctorId);
  const anchor = useAnchor(anchorDay, today);
  const { considerations, patientDayPeriod, doctorDayPeriod } = useValue(schedulingConfig$);

  const result = useSuggestedAppointmentStart({
    ...anchor,
    enabled: useValue(areSuggestionsShown$) || autoSuggestStartTime,
    durationMinutes: minutesOf({ duration_hours, duration_minutes }),
    patientId,
    doctorId,
    chairId,
    fixedDateMs: date ? plainDateToDate(date).getTime() : null,
    fixedTimeMinutes: time ? time.hour * 60 + time.minute : null,
    considerations,
    preferred: useMemo(
      () => ({ patient: rangeOf(patientDayPeriod), doctor: rangeOf(doctorDayPeriod) }),
      [patientDayPeriod, doctorDayPeriod],
    ),
  });
  const answered = useRef('');
  useEffect(() => {
    const { startISO, question, ...offered } = result;
    // The former suggestions stay visible until there are new ones.
    if (!offered.isReady) return;
    if (!isSameContent(startSuggestions$.peek(), offered)) startSuggestions$.set(offered);
    // The caller has been told the time that stands in the form: if a colleague takes it meanwhile, a warning says so.
    if (!autoSuggestStartTime || !startISO || question === answered.current) return;
    answered.current = question;
    apply(startAt(Date.parse(startISO)));
  }, [result, autoSuggestStartTime, apply]);
  return null;
}

const rangeOf = (period: DayPeriod | null) => period && dayPeriodMinutes(period);

/** Takes over the stored preferences again whenever another patient or doctor is chosen. */
const useStoredDayPeriods = (patientId: string | null, doctorId: string | null) => {
  const patientDayPeriod = usePatientDayPeriodPref(patientId);
  const doctorDayPeriod = useDoctorDayPeriodPref(doctorId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => schedulingConfig$.patientDayPeriod.set(patientDayPeriod), [patientId, patientDayPeriod]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => schedulingConfig$.doctorDayPeriod.set(doctorDayPeriod), [doctorId, doctorDayPeriod]);
  useEffect(() => () => void schedulingConfig$.assign({ patientDayPeriod: null, doctorDayPeriod: null }), []);
};

/** The days that are searched, by the calendar behind the form and by the choice in `SuggestionAnchorPills`. */
const useAnchor = (anchorDay: Date | null | undefined, today: Date) => {
  const weekStartsOn = useWeekStartsOn();
  const key = useValue(suggestionAnchorKey$);
  const given = anchorDay && anchorDay > today ? anchorDay.getTime() : null;
  useEffect(() => suggestionAnchorDay$.set(given === null ? null : new Date(given)), [given]);
  return {
    anchorDay: resolveAnchorPreset(key, given === null ? today : new Date(given), today),
    daysAfter: daysAfterAnchor(key, today, weekStartsOn),
  };
};
