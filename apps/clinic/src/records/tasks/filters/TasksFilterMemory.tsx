import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { taskFiltersParsersByUrlKey } from './taskListFilters';

/** Draws nothing: gives whoever comes back to the list of tasks the filters with which they left it. */
export function TasksFilterMemory({ organizationId }: { organizationId: string }) {
  useRestoreUrlStateOnFocus({
    storageKey: `tasksFilters.v1:${organizationId}`,
    parsers: taskFiltersParsersByUrlKey,
    clinicId: organizationId,
  });
  return null;
}
