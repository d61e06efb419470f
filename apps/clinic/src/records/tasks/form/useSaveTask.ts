/*
 * Turns the state of the task form into one call of `submitTask`, for a new task or a stored one.
 * `useSaveRecord` gets the `save` function together with the closing callback and the failure
 * texts. A new task is sent with all its columns, a stored one with just those that differ from
 * what was opened.
 */
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { UserFacingError } from '#/utils/UserFacingError';
import { submitTask } from '../submitTask';
import { formValuesToTask, type TaskFormValues, taskChanges } from './taskValues';
import type { TaskFormRights } from './useTaskFormRights';

type Options = { taskId: string | undefined; rights: TaskFormRights; onClose: () => void; onAdded?: () => void };

const failures = {
  notStored: 'تعذّر حفظ المهمة. بقي ما أدخلته كما هو',
  incomplete: 'حُفظت المهمة، لكن تعذّر إكمال ما بعدها',
};

/** Saves what the form holds, and closes it. */
export const useSaveTask = ({ taskId, rights, onClose, onAdded }: Options) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { viewerMemberId, canAssignToSelf, refusal } = rights;

  const save = async (entered: TaskFormValues, opened: TaskFormValues): Promise<TaskFormValues> => {
    // Checked first, so that a refused save writes nothing.
    if (refusal !== undefined) throw new UserFacingError(refusal);
    const { is_completed: isCompleted, reminders } = entered;
    // A copy, since the assignee may be filled in below and `entered` belongs to the caller.
    const values = { ...entered };
    // A task without an assignee becomes the viewer's, except for a stored one that had none before.
    if (!taskId || opened.assigned_organization_member_id) {
      values.assigned_organization_member_id ||= canAssignToSelf ? viewerMemberId : null;
    }
    await submitTask(db, {
      ...(taskId ? { taskId } : { organizationId, createdByMemberId: viewerMemberId }),
      values: taskId ? taskChanges(opened, values) : formValuesToTask(values),
      isCompleted: isCompleted === opened.is_completed ? undefined : isCompleted,
      reminders: reminders && { before: opened.reminders ?? [], after: reminders },
    });
    // Reached only once `submitTask` has succeeded; a rejection skips it.
    if (!taskId) onAdded?.();
    return values;
  };
  return useSaveRecord({ save, onClose, failures });
};
