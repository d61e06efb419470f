import { useCallback } from 'react';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { tellFailure } from '#/components/tellFailure';
import { showToast } from '#/components/toast';
import { useIsTouch } from '#/components/viewport';
import { useSystem } from '#/library/data/liveQueries';
import { deleteTask, setTaskCompletion } from './taskWrites';

const SCOPE = 'Tasks';
const DELETE_TASK = 'حذف المهمة';

/** Completes or reopens any task, and returns whether that was stored. */
export const useCompleteTask = () => {
  const { db } = useSystem();
  const isTouch = useIsTouch();
  return useCallback(
    async (taskId: string, isCompleted: boolean): Promise<boolean> => {
      const complete = (isDone: boolean) =>
        tellFailure(SCOPE, setTaskCompletion(db, { taskId, isCompleted: isDone }), 'تعذّر تغيير المهمة');
      const isStored = await complete(isCompleted);
      // Most lists show only open tasks, or show them first: one that was completed by mistake is out of sight at once.
      if (isStored && isCompleted) {
        showToast({
          id: 'task-completed',
          text: 'أُنجزت المهمة',
          // At the bottom it would lie over the menu in which a phone offers the completed ones.
          place: isTouch ? 'top' : 'bottom',
          action: { label: 'تراجع', onPress: () => void complete(false) },
        });
      }
      return isStored;
    },
    [db, isTouch],
  );
};

/** The actions on a task that don't need its form. */
export const useTaskActions = (taskId: string) => {
  const { db } = useSystem();
  const completeTask = useCompleteTask();
  const confirmDestructiveAction = useConfirmDestructiveAction();

  const askToDelete = (description: string | null, onDeleted?: () => void) =>
    confirmDestructiveAction({
      title: DELETE_TASK,
      about: description ?? undefined,
      message: 'لا يمكن استعادة هذه المهمة بعد حذفها',
      destructiveActionLabel: DELETE_TASK,
      onDestructiveActionPress: async () => {
        if (await tellFailure(SCOPE, deleteTask(db, taskId), 'تعذّر حذف المهمة')) onDeleted?.();
      },
    });
  return { setCompleted: (isCompleted: boolean) => completeTask(taskId, isCompleted), askToDelete };
};
