import { useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { type DaySchedule, dayScheduleOf, subjectPrefix } from '#/records/schedules/week/scheduleWeek';
import { dayPath } from './dayPath';

/** A day is open as long as it has periods, however it got or lost them. */
export function DayStatusReconciler({ subjectIndex }: { subjectIndex: number }) {
  const form = useForm();
  const days = useFormValue<DaySchedule[]>(`${subjectPrefix(subjectIndex)}.days`);
  useLayoutEffect(() => {
    form.batch(() => {
      days?.forEach(({ day, segments }, index) => {
        form.change(`${dayPath(subjectIndex, index)}.status`, dayScheduleOf(day, segments).status);
      });
    });
  }, [form, days, subjectIndex]);
  return null;
}
