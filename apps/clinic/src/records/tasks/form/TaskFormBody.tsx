/*
 * Lays out the fields of a task and decides which of them appear and which are locked. The rights
 * settle whether anything can be changed and whether an assignee can be chosen; the value of the
 * completed checkbox locks the due date and the reminders on top of that.
 */
import { useValue } from '@legendapp/state/react';
import type { RefObject } from 'react';
import { type TextInput, View } from 'react-native';
import { TextAreaField, TextField } from '#/components/forms/fieldKit/textFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { CheckboxField } from '#/components/forms/fieldKit/valueFields';
import { required } from '#/components/forms/validators';
import { useIsTouch } from '#/components/viewport';
import { isTasksRemindersEnabled$, resolveTasksRemindersEnabled } from '#/library/flags/featureFlags';
import type { TaskFormRow } from '../taskMetaToRow';
import { AssigneeComboboxField } from './AssigneeComboboxField';
import { DueDateSection } from './DueDateSection';
import { AddReminderButton, RemindersSection } from './RemindersSection';
import type { TaskFormValues } from './taskValues';
import type { TaskFormRights } from './useTaskFormRights';

type Props = {
  initialFocusRef: RefObject<TextInput | null>;
  /** None for a new task. */
  task: TaskFormRow | null | undefined;
  rights: TaskFormRights;
};

/** The fields of a task, within a form that holds `TaskFormValues`. */
export function TaskFormBody({ initialFocusRef, task, rights }: Props) {
  // A viewer who may assign tasks to others but not to themselves is passed to the assignee field
  // as the member to exclude. A read-only task shows that field whatever the rights to assign are,
  // so its assignee can still be seen.
  const { viewerMemberId, canAssignToSelf, canAssignToOthers, refusal } = rights;
  const readOnly = refusal !== undefined;
  // Follows the form, not the stored task: ticking the checkbox locks the due date and the
  // reminders before anything is saved, and unticking it opens them again.
  const isCompleted = Boolean(useFormValue<boolean>('is_completed'));
  const hasReminders = resolveTasksRemindersEnabled(useValue(isTasksRemindersEnabled$));
  // With touch, `RemindersSection` draws the button for adding. Otherwise it comes first here, and
  // so first for Tab, while `order-last` shows it at the bottom.
  const isTouch = useIsTouch();
  return (
    <View>
      {hasReminders && !isTouch && <AddReminderButton readOnly={readOnly || isCompleted} className="order-last mt-2" />}
      <TextField<TaskFormValues>
        ref={initialFocusRef}
        name="description"
        label="اسم المهمة"
        placeholder="اكتب اسم المهمة"
        validate={required}
        readOnly={readOnly}
        testID="task-name"
      />
      <TextAreaField<TaskFormValues>
        name="notes"
        label="ملاحظات"
        placeholder="ملاحظات إضافية"
        isOptional
        readOnly={readOnly}
        testID="task-notes"
      />
      {(canAssignToOthers || readOnly) && (
        <AssigneeComboboxField
          name="assigned_organization_member_id"
          isOptional
          keepMembershipId={task?.assigned_organization_member_id}
          prioritizedMemberId={viewerMemberId}
          excludeMembershipId={canAssignToSelf ? null : viewerMemberId}
          readOnly={readOnly}
          testID="task-assignee"
        />
      )}
      {task && (
        <CheckboxField<TaskFormValues> name="is_completed" label="مكتملة" readOnly={readOnly} testID="task-completed" />
      )}
      <DueDateSection readOnly={readOnly || isCompleted} />
      {hasReminders && <RemindersSection taskId={task?.id} readOnly={readOnly || isCompleted} />}
    </View>
  );
}
