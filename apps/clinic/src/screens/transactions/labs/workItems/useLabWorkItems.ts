import { useMemo } from 'react';
import { usePaginatedSearchTable } from '#/library/lists/paging/usePaginatedSearchTable';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { workItemsTabFilters } from '../labPage';
import { useLabPage } from '../useLabPage';
import { createBuildLabWorkItemsQuery, LAB_WORK_ITEMS_TABLES } from './createBuildLabWorkItemsQuery';

/** The work of the lab whose account is open, by the filters in its address and the search. */
export const useLabWorkItems = (searchText: string) => {
  const { labId, state } = useLabPage();
  const { organizationId } = useOrganization();
  const country = useHomeCountry();
  // The days of the filters begin with local midnight.
  const { timeZone } = useLocale();
  const filters = useMemo(() => workItemsTabFilters(state), [state]);
  const buildQuery = createBuildLabWorkItemsQuery({ labId, organizationId, country, filters, searchText });
  const { items, serializedKey, ...list } = usePaginatedSearchTable({
    table: 'lab_work_items',
    filterText: searchText,
    hasOwnSearch: true,
    keys: [organizationId, country, labId, filters, timeZone],
    buildQuery,
    watchedTables: LAB_WORK_ITEMS_TABLES,
    name: 'lab:work-items-list',
  });
  return { ...list, rows: items, listKey: serializedKey, buildQuery, filters };
};
