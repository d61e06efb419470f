import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { treatmentFiltersParsersByUrlKey } from '#/records/treatments/list/treatmentsFilters';

/** Renders nothing: restores the tab's last filters when somebody comes back to it. */
export function TreatmentsFilterMemory({ organizationId }: { organizationId: string }) {
  useRestoreUrlStateOnFocus({
    storageKey: `treatmentsFilters.v1:${organizationId}`,
    parsers: treatmentFiltersParsersByUrlKey,
    clinicId: organizationId,
  });
  return null;
}
