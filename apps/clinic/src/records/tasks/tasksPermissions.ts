import type { Ability } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { useStableValue } from '#/library/permissions/useStableValue';

export const TASKS_VIEW_ANY_ABILITY: Ability = { on: 'tasks', action: 'read_any' };
export const TASKS_ADD_ANY_ABILITY: Ability = { on: 'tasks', action: 'add_any' };

type MemberId = string | null | undefined;
type Bucket = 'own_tasks' | 'non_own_tasks';

/** A task without an assignee counts as one of others. */
export const taskBucketOf = (assigneeId: MemberId, viewerId: MemberId): Bucket =>
  assigneeId && assigneeId === viewerId ? 'own_tasks' : 'non_own_tasks';

const useBuckets = (action: 'read' | 'add' | 'edit' | 'delete') => {
  const own = useCan({ on: 'own_tasks', action }).ok;
  const nonOwn = useCan({ on: 'non_own_tasks', action }).ok;
  return { own, nonOwn, any: own || nonOwn };
};

/** What the viewer may do with their own tasks and with those of others. */
export const useTasksPermissions = () => {
  const [add, edit, remove, see] = [useBuckets('add'), useBuckets('edit'), useBuckets('delete'), useBuckets('read')];
  const permissions = {
    canAddOwn: add.own,
    canAddNonOwn: add.nonOwn,
    canAddAny: add.any,
    canEditOwn: edit.own,
    canEditNonOwn: edit.nonOwn,
    canEditAny: edit.any,
    canDeleteOwn: remove.own,
    canDeleteNonOwn: remove.nonOwn,
    canDeleteAny: remove.any,
    canSeeOwn: see.own,
    canSeeNonOwn: see.nonOwn,
    canSeeAny: see.any,
  };
  return useStableValue(JSON.stringify(permissions), permissions);
};
export type TasksPermissions = ReturnType<typeof useTasksPermissions>;

/** What the viewer may do with one task. */
export const taskBucketGates = (
  {
    canEditOwn,
    canEditNonOwn,
    canDeleteOwn,
    canDeleteNonOwn,
  }: Pick<TasksPermissions, 'canEditOwn' | 'canEditNonOwn' | 'canDeleteOwn' | 'canDeleteNonOwn'>,
  assigneeMembershipId: MemberId,
  viewerMembershipId: MemberId,
) =>
  taskBucketOf(assigneeMembershipId, viewerMembershipId) === 'own_tasks'
    ? { canEdit: canEditOwn, canDelete: canDeleteOwn }
    : { canEdit: canEditNonOwn, canDelete: canDeleteNonOwn };

/** What the viewer may do with one task, as a hook for the component that shows it. */
export const useTaskWriteGates = (assigneeMembershipId: MemberId) => {
  const on = taskBucketOf(assigneeMembershipId, usePermissionChecker()?.memberId);
  return { canEdit: useCan({ on, action: 'edit' }).ok, canDelete: useCan({ on, action: 'delete' }).ok };
};
