import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { taskFiltersParsersByUrlKey } from './taskListFilters';

/** Draws nothing: restores the filters with which the list of tasks was left. */
export function TasksFilterMemory({ organizationId }: { organizationId: string }) {
  useRestoreUrlStateOnFocus({
    storageKey: `tasksFilters.v1:${organizationId}`,
    parsers: taskFiltersParsersByUrlKey,
    clinicId: organizationId,
  });
  return null;
}
