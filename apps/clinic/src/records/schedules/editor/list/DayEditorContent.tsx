/*
 * Renders the choice between closed and open for a day and, while the day has periods, their
 * editor below it. Being open is not kept as a state of its own: it follows from the segments in
 * the form, so the toggle writes nothing but segments. An empty list closes the day, and
 * `periodsForNewlyOpenedDay` fills it when it opens.
 */
import { useEffect, useRef } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useIsSubmitting } from '#/components/forms/fieldKit/useIsSubmitting';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { periodsForNewlyOpenedDay } from '#/records/schedules/week/daySegments';
import { DAY_LABELS, type ScheduleSubject, subjectPrefix } from '#/records/schedules/week/scheduleWeek';
import { DaySegments } from './DaySegments';
import { dayPath } from './dayPath';
import type { DayStatusLabels } from './dayStatusLabels';
import { tidyDay } from './tidyDay';

type Props = { subjectIndex: number; dayIndex: number; labels: DayStatusLabels; canEdit: boolean };

/** Edits a day of the week: whether it is open, and its periods. */
export function DayEditorContent({ subjectIndex, dayIndex, labels, canEdit }: Props) {
  const form = useForm();
  const isSubmitting = useIsSubmitting();
  const subject = useFormValue<ScheduleSubject>(subjectPrefix(subjectIndex));
  const closedChoice = useRef<View>(null);
  const path = dayPath(subjectIndex, dayIndex);
  // The work is in the cleanup: the periods are tidied when this editor unmounts, as on collapsing
  // the day, or when the path changes. The cleanup still holds the path of the day being left.
  useEffect(() => () => tidyDay(form, path), [form, path]);
  const schedule = subject?.days[dayIndex];
  // Stays below the hooks, which have to run in the same order even while the form has no such
  // day.
  if (!schedule) return null;
  const { day, segments } = schedule;
  const isOpen = segments.length > 0;
  const testID = `org-schedule-day-${day}`;
  return (
    <View testID={testID} className="gap-3">
      <QuickActionPillSegmentedToggle
        firstRef={closedChoice}
        size="md"
        isWide
        accessibilityLabel={DAY_LABELS[day]}
        options={[
          { value: 'closed', label: labels.closed },
          { value: 'open', label: labels.open },
        ]}
        value={isOpen ? 'open' : 'closed'}
        isDisabled={!canEdit || isSubmitting}
        onChange={(value) =>
          form.change(`${path}.segments`, value === 'open' ? periodsForNewlyOpenedDay(subject.days, dayIndex) : [])
        }
        testID={testID}
      />
      {isOpen && (
        <DaySegments
          subjectIndex={subjectIndex}
          dayIndex={dayIndex}
          canEdit={canEdit}
          onEmpty={() => closedChoice.current?.focus()}
        />
      )}
    </View>
  );
}
