import { useLayoutEffect, useRef } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { View } from 'react-native';
import { PlainDateField, PlainTimeField } from '#/components/forms/fieldKit/dateFields';
import { Temporal } from '#/utils/plainDates';
import type { TaskFormValues } from './taskValues';

/**
 * Prevents a time without a date: a time that is entered first gets today's date, and clearing the date clears both.
 */
const useTimeNeedsDate = () => {
  const form = useForm<TaskFormValues>();
  const { values, active } = useFormState<TaskFormValues>({ subscription: { values: true, active: true } });
  const { due_on: date, due_time: time } = values;
  const settledTime = useRef(time);
  useLayoutEffect(() => {
    // While the date has the focus, it may have been cleared to type another one.
    if (active === 'due_on') return;
    const isTimeNew = time !== settledTime.current;
    settledTime.current = time;
    if (!time || date) return;
    if (isTimeNew) form.change('due_on', Temporal.Now.plainDateISO());
    else form.change('due_time', null);
  }, [form, active, date, time]);
};

/** When the task is due: on a day, or at a time of it. */
export function DueDateSection({ readOnly }: { readOnly: boolean }) {
  useTimeNeedsDate();
  return (
    <View className="flex-row flex-wrap gap-x-4">
      <View className="min-w-0 shrink grow basis-44">
        <PlainDateField<TaskFormValues>
          name="due_on"
          label="تاريخ الوجوب"
          isOptional
          isClearable
          tense="due"
          readOnly={readOnly}
          testID="task-due-date"
        />
      </View>
      <View className="min-w-0 shrink grow basis-36">
        <PlainTimeField<TaskFormValues>
          name="due_time"
          label="الوقت"
          isOptional
          isClearable
          readOnly={readOnly}
          testID="task-due-time"
        />
      </View>
    </View>
  );
}
