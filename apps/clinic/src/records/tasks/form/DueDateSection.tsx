import { useLayoutEffect, useRef } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { View } from 'react-native';
import { PlainDateField, PlainTimeField } from '#/components/forms/fieldKit/dateFields';
import { Temporal } from '#/utils/plainDates';
import type { TaskFormValues } from './taskValues';

/** Without a date there is no time: one that is chosen first is today's, and one whose date is taken away goes too. */
const useTimeNeedsDate = () => {
  const form = useForm<TaskFormValues>();
  const { values, active } = useFormState<TaskFormValues>({ subscription: { values: true, active: true } });
  const { due_on: date, due_time: time } = values;
  const settledTime = useRef(time);
  useLayoutEffect(() => {
    // A date may be emptied to write another one.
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
          isAhead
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
