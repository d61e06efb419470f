/*
 * Gathers the viewer's member id and rights to see tasks into one value, keyed by the JSON of its
 * three fields; a further field must join that key, too.
 */
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useStableValue } from '#/library/permissions/useStableValue';
import { useTasksPermissions } from '../tasksPermissions';
import type { TaskReader } from './readableTasks';

/** What queries of tasks need to know of the viewer. */
export const useTaskReader = (): TaskReader => {
  const memberId = usePermissionChecker()?.memberId ?? null;
  const { canSeeOwn: own, canSeeNonOwn: others } = useTasksPermissions();
  return useStableValue(JSON.stringify([memberId, own, others]), { memberId, own, others });
};
