import { useCallback } from 'react';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { showToast } from '#/components/toast';
import { useIsTouch } from '#/components/viewport';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { deleteTask, setTaskCompletion } from './taskWrites';

const logger = createLogger('Tasks');
const DELETE_TASK = 'حذف المهمة';

/** Answers whether something was stored, and says so when it was not. */
export const tellFailure = async (write: Promise<unknown>, failure: string): Promise<boolean> => {
  try {
    await write;
    return true;
  } catch (error) {
    logger.error('A task was not changed', error);
    showToast({ id: 'task-not-changed', text: explainFailure(error, failure), tone: 'error' });
    return false;
  }
};

/** Ticks any task off, or takes that back; answers whether it was stored. */
export const useCompleteTask = () => {
  const { db } = useSystem();
  const isTouch = useIsTouch();
  return useCallback(
    async (taskId: string, isCompleted: boolean): Promise<boolean> => {
      const complete = (isDone: boolean) =>
        tellFailure(setTaskCompletion(db, { taskId, isCompleted: isDone }), 'تعذّر تغيير المهمة');
      const isStored = await complete(isCompleted);
      // Most lists show open tasks alone, or first: one that was ticked by mistake is gone at once.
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

/** What can be done with a task where it lies, without opening it. Each answers whether it was stored. */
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
        if (await tellFailure(deleteTask(db, taskId), 'تعذّر حذف المهمة')) onDeleted?.();
      },
    });
  return { setCompleted: (isCompleted: boolean) => completeTask(taskId, isCompleted), askToDelete };
};
