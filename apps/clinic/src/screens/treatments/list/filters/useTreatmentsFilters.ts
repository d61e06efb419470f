/*
 * Reads the filters from the tab's address and writes them back, reporting each change to usage
 * tracking on the way.
 */
import { useCallback, useMemo } from 'react';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { DATE_RANGE_FILTERS } from '#/library/lists/usage/filterFields';
import { useListFilterTracking } from '#/library/lists/usage/useListFilterTracking';
import { useOrganization } from '#/library/user/organizationContext';
import {
  type TreatmentsFilters,
  treatmentFiltersParsersByUrlKey,
  treatmentsFiltersFromUrl,
  treatmentsFiltersToUrl,
} from '#/records/treatments/list/treatmentsFilters';

/** The list's name in usage events. */
export const TREATMENTS_LIST = 'treatments';

/** The filters of the clinic's treatments, which the tab keeps in its address. */
export const useTreatmentsFilters = () => {
  const { organizationId } = useOrganization();
  const [state, setState] = useUrlState(treatmentFiltersParsersByUrlKey, organizationId);
  // Stays the same object until the address state changes, which keeps `setFilters` stable too.
  const filters = useMemo(() => treatmentsFiltersFromUrl(state), [state]);
  const track = useListFilterTracking(TREATMENTS_LIST, DATE_RANGE_FILTERS);
  const setFilters = useCallback(
    (next: TreatmentsFilters) => {
      // Tracking compares the old filters with the new ones, so it needs the `filters` of this
      // render and not only `next`.
      track(filters, next);
      setState(treatmentsFiltersToUrl(next));
    },
    [filters, setState, track],
  );
  // `as const` makes this a pair instead of an array of mixed members.
  return [filters, setFilters] as const;
};
