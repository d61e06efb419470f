/*
 * Draws a task as a checkbox that spans the line. The tick hook decides what is shown as completed
 * and calls back with the wanted state, upon which the change is tracked and stored.
 */
import { Checkbox } from '#/components/Checkbox';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import type { RowOf } from '#/library/data/LiveQuery';
import { useTracking } from '#/library/tracking/useTracking';
import { useCompleteTask } from '#/records/tasks/useTaskActions';
import { useTaskTick } from '#/records/tasks/useTaskTick';
import type { createBuildTodosQuery } from './createBuildTodosQuery';

/**
 * Taken from the query for open tasks. The completed ones are read with the same columns, so their
 * rows fit as well.
 */
export type HomeTask = RowOf<typeof createBuildTodosQuery>;

/** A task on one line. A press anywhere on it ticks it off, or reopens it. */
export function TaskLine({ task, canEdit }: { task: HomeTask; canEdit: boolean }) {
  const { trackEvent } = useTracking();
  const completeTask = useCompleteTask();
  // The event is sent before the write begins, so it counts the press and not the stored change.
  // The write's result goes back to the hook.
  const { isCompleted, toggle } = useTaskTick(task.completed_at, (next) => {
    trackEvent(next ? 'task:completed' : 'task:uncompleted', { taskId: task.id });
    return completeTask(task.id, next);
  });
  return (
    <Checkbox
      label={task.description ?? ''}
      isChecked={isCompleted}
      isDisabled={!canEdit}
      onChange={(_, press) => void toggle(press)}
      className="min-w-0 flex-1 gap-3 pe-2 web:focus-visible:-outline-offset-2"
      testID={`home-task-${task.id}`}
    >
      <SensitiveText
        numberOfLines={1}
        className={isCompleted ? 'shrink text-typography-500 line-through' : 'shrink text-typography-900'}
      >
        {task.description}
      </SensitiveText>
    </Checkbox>
  );
}
