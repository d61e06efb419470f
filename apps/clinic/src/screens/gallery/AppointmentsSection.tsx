/*
 * Shows the chips that suggest start times, and a conflict notice with alternatives, inside a form
 * that starts at a fixed date and time. The toggle picks one of four prepared lists, and an effect
 * writes it to the shared startSuggestions$ state, since the chips take no props. Leaving the
 * section empties that state again.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { AlternativeTimes, ConflictNotice } from '#/records/appointments/form/ConflictWarnings';
import type { SuggestionMode } from '#/records/appointments/scheduling/schedulingContext';
import { StartSuggestionChips } from '#/records/appointments/suggestions/StartSuggestionChips';
import { emptySuggestions, startSuggestions$ } from '#/records/appointments/suggestions/suggestionState';
import { momentOf, Temporal } from '#/utils/plainDates';
import { Sample } from './Sample';

const date = Temporal.PlainDate.from('2027-12-29');
const time = Temporal.PlainTime.from('10:30');
/**
 * Makes a slot of one hour, moved from the form's start by days and hours: slot(0, 2) runs from
 * 12:30 to 13:30 on the same day. The score is the negated start, so earlier slots score higher.
 */
const slot = (days: number, hours: number) => {
  const start = momentOf(date.toPlainDateTime(time).add({ days, hours })).getTime();
  return { start, end: start + HOUR_MS, warningCount: 0, score: -start };
};
/**
 * Serves as hours for `times` and as days for the other two lists.
 */
const later = [0, 1, 2, 3, 4, 5];
/**
 * The keys equal the toggle's values, so the mode indexes this directly. In `datetimes` the hours
 * go 0, 1, 2 and start over, so the entry for 4 days later is 2 January at 11:30.
 */
const suggestions = {
  times: later.map((hours) => slot(0, hours)),
  dates: later.map((days) => slot(days, 0)),
  datetimes: later.map((days) => slot(days, days % 3)),
  none: [],
};

export function AppointmentsSection() {
  const [mode, setMode] = useState<SuggestionMode | 'none'>('datetimes');
  // 'none' exists only in the toggle and isn't a SuggestionMode, so it is stored as 'datetimes'
  // with an empty list.
  useEffect(() => {
    startSuggestions$.set({
      suggestions: suggestions[mode],
      mode: mode === 'none' ? 'datetimes' : mode,
      isReady: true,
    });
  }, [mode]);
  // Returns emptySuggestions as the cleanup, so it runs on unmount and not when the mode changes.
  // Without it the made-up slots would stay in the shared state after this section is gone.
  useEffect(() => emptySuggestions, []);
  return (
    <EnhancedForm initialValues={{ starts_at_date: date, starts_at_time: time }} onSubmit={() => {}}>
      <Sample title="اقتراحات">
        <QuickActionPillSegmentedToggle
          value={mode}
          onChange={setMode}
          options={[
            { value: 'datetimes', label: 'مواعيد' },
            { value: 'dates', label: 'تواريخ' },
            { value: 'times', label: 'أوقات' },
            { value: 'none', label: 'لا شيء' },
          ]}
        />
        <View className="w-[358px] max-w-full">
          <StartSuggestionChips />
        </View>
      </Sample>
      <Sample title="تعارض">
        <View className="w-[358px] max-w-full">
          <ConflictNotice
            conflicts={[
              { kind: 'doctor_conflict', severity: 'block', message: 'الطبيب لديه موعد آخر في هذا الوقت.' },
              {
                kind: 'doctor_blocked',
                severity: 'warn',
                message: 'الطبيب غير متاح في هذا الوقت (مؤتمر زراعة الأسنان).',
              },
            ]}
          >
            <AlternativeTimes date={date} alternatives={[slot(0, 1), slot(0, 2), slot(1, 0), slot(3, 0)]} />
          </ConflictNotice>
        </View>
      </Sample>
    </EnhancedForm>
  );
}
