/*
 * Edits the reminders of a task as an array within the task's form. For a stored task, the rows
 * are read after mounting and become part of the form's initial values; a new task starts with an
 * empty array. Adding, changing and removing touch the form alone, and nothing here writes to the
 * database.
 */
import Plus from 'lucide-react-native/icons/plus';
import Trash from 'lucide-react-native/icons/trash-2';
import { useEffect } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { PlainDateFieldISO, PlainDateTimeFieldISO } from '#/components/forms/fieldKit/dateFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useIsSubmitting } from '#/components/forms/fieldKit/useIsSubmitting';
import { useKeptFieldArray } from '#/components/forms/fieldKit/useKeptField';
import { CheckboxField } from '#/components/forms/fieldKit/valueFields';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { createId } from '#/utils/createId';
import { mergeClasses } from '#/utils/mergeClasses';
import { readReminders } from './readReminders';
import type { TaskFormValues, TaskReminder } from './taskValues';

const logger = createLogger('Tasks');

/** Reads the stored reminders into the form, once: saving then leaves alone those that colleagues add later. */
const useStoredReminders = (taskId: string | undefined) => {
  const { db } = useSystem();
  const form = useForm<TaskFormValues>();
  useEffect(() => {
    if (!taskId) return;
    // Set on cleanup, so that a read that ends after the form was closed, or after another task
    // was given, changes nothing.
    let isGone = false;
    // `initialize` replaces all initial values, so the present ones are spread in: with the
    // reminders alone, the other fields would lose the values that edits are compared with. The
    // form is set to keep dirty fields, so what was typed during the read stays.
    const show = (reminders: TaskReminder[]) =>
      isGone || form.initialize({ ...form.getState().initialValues, reminders });
    // After a failed read the array is left as it was. If it is undefined, the button for adding
    // stays hidden.
    readReminders(db, taskId).then(show, (error) => logger.error('The reminders of a task were not read', error));
    return () => {
      isGone = true;
    };
  }, [db, form, taskId]);
};

type Props = {
  /** Absent for a new task. */
  taskId: string | undefined;
  readOnly: boolean;
};

/** The reminders of a task. */
export function RemindersSection({ taskId, readOnly }: Props) {
  useStoredReminders(taskId);
  const { fields } = useKeptFieldArray<TaskFormValues>('reminders');
  // The hook stands left of the ||, so that it runs on each render, whatever `readOnly` says.
  const isDisabled = useIsSubmitting() || readOnly;
  return (
    <View className={mergeClasses('gap-2', readOnly && 'opacity-50')} testID="task-reminders">
      <View>
        <Text className="font-bold text-sm">التذكيرات</Text>
        <Text className="text-typography-500 text-xs">
          سيتم حفظ مواعيد التذكير، ولكن إشعارات الجهاز ستُفعَّل في تحديث لاحق.
        </Text>
      </View>
      {fields.map((_, index) => (
        // Reversed, since Tab leads from the last field to saving, not to deleting.
        <View
          key={fields.value[index]?.id}
          className="flex-col-reverse rounded-xl border border-outline-200 px-3 pt-3 pb-1"
        >
          <Button
            size="sm"
            variant="link"
            action="negative"
            className="self-start px-0"
            isDisabled={isDisabled}
            onPress={() => fields.remove(index)}
          >
            <ButtonIcon as={Trash} />
            <ButtonText>حذف التذكير</ButtonText>
          </Button>
          <View>
            <CheckboxField<TaskFormValues>
              name={`reminders[${index}].is_all_day`}
              label="كامل اليوم"
              readOnly={readOnly}
              isValidatable={false}
            />
            {fields.value[index]?.is_all_day ? (
              <PlainDateFieldISO<TaskFormValues>
                name={`reminders[${index}].remind_at`}
                label="تاريخ التذكير"
                tense="future"
                readOnly={readOnly}
              />
            ) : (
              <PlainDateTimeFieldISO<TaskFormValues>
                name={`reminders[${index}].remind_at`}
                label="وقت التذكير"
                tense="future"
                readOnly={readOnly}
              />
            )}
          </View>
        </View>
      ))}
      {useIsTouch() && <AddReminderButton readOnly={readOnly} />}
    </View>
  );
}

type AddProps = { readOnly: boolean; className?: string };

/**
 * Drawn below the last reminder. With a mouse and a keyboard, the form has it before its first field: Tab leads from the
 * last one to saving.
 */
export function AddReminderButton({ readOnly, className }: AddProps) {
  const form = useForm<TaskFormValues>();
  const isDisabled = useIsSubmitting() || readOnly;
  // Undefined until the stored reminders have been read. A reminder added before that would make
  // the array dirty, and a dirty field keeps its own value when the stored ones arrive.
  const isRead = useFormValue('reminders') !== undefined;
  // The id is made here, so the new row has a stable key before it is saved. It starts as a time,
  // the present moment, not as a whole day. In a form without the array mutators, the press does
  // nothing.
  const add = () =>
    form.mutators.push?.('reminders', { id: createId(), remind_at: new Date().toISOString(), is_all_day: false });
  return (
    isRead && (
      <Button
        size="sm"
        variant="outline"
        className={mergeClasses('self-start', className)}
        isDisabled={isDisabled}
        onPress={add}
      >
        <ButtonIcon as={Plus} />
        <ButtonText>إضافة تذكير</ButtonText>
      </Button>
    )
  );
}
