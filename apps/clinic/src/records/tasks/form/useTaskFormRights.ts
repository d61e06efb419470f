/*
 * Derives from the viewer's permissions what the task form may offer, and the text to show when
 * saving is refused. `useSaveTask` takes the result as its `rights`.
 */
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import type { TaskFormRow } from '../taskMetaToRow';
import { taskBucketOf } from '../tasksPermissions';

type Task = Pick<TaskFormRow, 'assigned_organization_member_id'> | null | undefined;

/** What the viewer may do in the form of a task; `task` is missing for a new one. */
export const useTaskFormRights = (task: Task) => {
  const viewerMemberId = usePermissionChecker()?.memberId ?? null;
  const action = task ? 'edit' : 'add';
  const own = useCan({ on: 'own_tasks', action });
  const others = useCan({ on: 'non_own_tasks', action });
  const bucket = taskBucketOf(task?.assigned_organization_member_id, viewerMemberId);
  // For a new task, the right to add own ones is enough. A stored one needs the right for the
  // bucket it is in.
  const needed = bucket === 'own_tasks' || (!task && own.ok) ? own : others;
  const refusal = useRefusalText(
    needed.reasons,
    task ? 'ليس لديك صلاحية لتعديل هذه المهمة' : 'ليس لديك صلاحية لإضافة مهمة',
  );
  // Asked for a new task too, as hooks can't be conditional; `canDelete` below is then false.
  const { ok: canDelete } = useCan({ on: bucket, action: 'delete' });
  return {
    viewerMemberId,
    canAssignToSelf: own.ok,
    canAssignToOthers: others.ok,
    canDelete: Boolean(task) && canDelete,
    /** Why nothing can be saved. */
    refusal: needed.ok ? undefined : refusal,
  };
};

export type TaskFormRights = ReturnType<typeof useTaskFormRights>;
