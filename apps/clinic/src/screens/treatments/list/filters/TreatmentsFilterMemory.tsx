import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { treatmentFiltersParsersByUrlKey } from '#/records/treatments/list/treatmentsFilters';

/** Draws nothing: gives whoever comes back to the tab the filters with which they left it. */
export function TreatmentsFilterMemory({ organizationId }: { organizationId: string }) {
  useRestoreUrlStateOnFocus({
    storageKey: `treatmentsFilters.v1:${organizationId}`,
    parsers: treatmentFiltersParsersByUrlKey,
    clinicId: organizationId,
  });
  return null;
}
