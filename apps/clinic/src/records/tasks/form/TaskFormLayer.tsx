/*
 * Opens the form for a new or a stored task and connects its values, rights, saving and deletion.
 * The rights come first, since the initial values, the footer and the fields depend on them. The
 * key made of the task's id mounts a fresh form when another task is given, which matters because
 * a mounted form does not take over new initial values.
 */
import { useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import type { TaskFormRow } from '../taskMetaToRow';
import { useTaskActions } from '../useTaskActions';
import { TaskFormBody } from './TaskFormBody';
import { dueParts, type TaskFormValues, taskToFormValues } from './taskValues';
import { useSaveTask } from './useSaveTask';
import { useTaskFormRights } from './useTaskFormRights';

type Props = Required<Pick<ResponsiveLayerProps, 'isOpen' | 'onClose'>> & {
  /** None for a new task. */
  existingTask?: TaskFormRow | null;
  newTaskDueAt?: string | null;
  newTaskDueIsAllDay?: boolean;
  /** Ignored if the viewer may not assign tasks to this member. */
  newTaskAssigneeId?: string | null;
  onAdded?: () => void;
};

/**
 * Adds a task, or edits one.
 *
 *     <TaskFormLayer isOpen={isOpen} onClose={close} newTaskDueAt={dayStart} newTaskDueIsAllDay />
 */
export const TaskFormLayer = (props: Props) => <TaskForm key={props.existingTask?.id ?? 'new'} {...props} />;

function TaskForm({
  isOpen,
  onClose,
  existingTask: task,
  newTaskDueAt = null,
  newTaskDueIsAllDay = false,
  newTaskAssigneeId: assigneeId,
  onAdded,
}: Props) {
  const rights = useTaskFormRights(task);
  const { viewerMemberId, canAssignToSelf, canAssignToOthers, canDelete, refusal } = rights;
  const save = useSaveTask({ taskId: task?.id, rights, onClose, onAdded });
  // Called for a new task too, since hooks must run on each render. Its result is used only if
  // there is a task.
  const { askToDelete } = useTaskActions(task?.id ?? '');
  // May be computed again when the rights or the props change, but `initialValuesEqual` makes the
  // form stay with the values it started from.
  const initialValues = useMemo((): TaskFormValues => {
    if (task) return taskToFormValues(task);
    // The wanted member counts only with the right that fits: to assign to oneself or to others.
    // If a task is meant for a colleague and the viewer may not assign to others, it falls back to
    // the viewer, or to nobody if they may not take it either.
    const isOffered = assigneeId && (assigneeId === viewerMemberId ? canAssignToSelf : canAssignToOthers);
    return {
      assigned_organization_member_id: isOffered ? assigneeId : canAssignToSelf ? viewerMemberId : null,
      reminders: [],
      ...dueParts(newTaskDueAt, newTaskDueIsAllDay),
    };
  }, [task, assigneeId, viewerMemberId, canAssignToSelf, canAssignToOthers, newTaskDueAt, newTaskDueIsAllDay]);

  const nameField = useRef<TextInput>(null);
  // Besides locking the fields, this removes the footer, and with it saving and deleting, and
  // shows the reason above the fields.
  const isReadOnly = refusal !== undefined;
  return (
    <FormLayer
      title={!task ? 'مهمة جديدة' : isReadOnly ? 'المهمة' : 'تعديل مهمة'}
      size="md"
      testID="task-form"
      isOpen={isOpen}
      onClose={onClose}
      initialFocusRef={nameField}
      wrapperProps={{
        initialValues,
        // The initial values must stay: comparing with them tells what was edited here, and colleagues keep their
        // changes.
        initialValuesEqual: () => true,
        keepDirtyOnReinitialize: true,
        onSubmit: save,
      }}
      footer={
        !isReadOnly && (
          <Footer onDelete={task && canDelete ? () => askToDelete(task.description, onClose) : undefined} />
        )
      }
    >
      {isReadOnly && <Text className="mb-3 text-sm text-typography-500">{refusal}</Text>}
      <TaskFormBody initialFocusRef={nameField} task={task} rights={rights} />
    </FormLayer>
  );
}
