import { useConfirmDestructiveAction } from '../../components/alert/useConfirm';
import { showToast } from '../../components/toast';
import { useSystem } from '../../library/data/liveQueries';
import { explainFailure } from '../../library/explainFailure';
import { createLogger } from '../../library/logging/createLogger';
import { deleteTask, setTaskCompletion } from './taskWrites';

const logger = createLogger('Tasks');
const DELETE_TASK = 'حذف المهمة';

/** What can be done with a task where it lies, without opening it. Each answers whether it was stored. */
export const useTaskActions = (taskId: string) => {
  const { db } = useSystem();
  const confirmDestructiveAction = useConfirmDestructiveAction();

  const tell = async (write: Promise<void>, failure: string): Promise<boolean> => {
    try {
      await write;
      return true;
    } catch (error) {
      logger.error('A task was not changed', error);
      showToast({ id: 'task-not-changed', text: explainFailure(error, failure), tone: 'error' });
      return false;
    }
  };
  const setCompleted = (isCompleted: boolean) =>
    tell(setTaskCompletion(db, { taskId, isCompleted }), 'تعذّر تغيير المهمة');
  const askToDelete = (onDeleted?: () => void) =>
    confirmDestructiveAction({
      title: DELETE_TASK,
      message: 'لا يمكن استعادة هذه المهمة بعد حذفها',
      destructiveActionLabel: DELETE_TASK,
      onDestructiveActionPress: async () => {
        if (await tell(deleteTask(db, taskId), 'تعذّر حذف المهمة')) onDeleted?.();
      },
    });
  return { setCompleted, askToDelete };
};
