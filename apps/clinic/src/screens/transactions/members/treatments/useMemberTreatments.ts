/*
 * Turns the state of the member's page into one paginated, searchable list. The filters and the
 * clinic's settings go into the query builder, and the same values go into the keys of the list.
 * The builder and its options are returned with the rows, so that a caller can run the very same
 * query again.
 */
import { useMemo } from 'react';
import { usePaginatedSearchTable } from '#/library/lists/paging/usePaginatedSearchTable';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { treatmentsTabFilters } from '../memberPage';
import { useMemberPage } from '../useMemberPage';
import { createBuildMemberTreatmentsQuery, MEMBER_TREATMENTS_TABLES } from './createBuildMemberTreatmentsQuery';

/** The treatments of the member whose account is open, by the filters in its address and the search. */
export const useMemberTreatments = (searchText: string) => {
  const { memberId, state } = useMemberPage();
  const { organizationId } = useOrganization();
  const country = useHomeCountry();
  const toothNumbering = useToothNumberingSystem();
  // The days of the filters begin with local midnight.
  const { timeZone } = useLocale();
  const filters = useMemo(() => treatmentsTabFilters(state), [state]);
  const options = { memberId, includeUnrealized: state.unrealized, filters };
  const buildQuery = createBuildMemberTreatmentsQuery(options, { searchText, organizationId, country, toothNumbering });
  // The builder is new on each render, so whatever changes its result has to be in `keys` or
  // `filterText`. The time zone is there because it moves the limits of the day filters, though
  // the builder never receives it.
  const { items, serializedKey, ...list } = usePaginatedSearchTable({
    table: 'treatments',
    filterText: searchText,
    hasOwnSearch: true,
    keys: [organizationId, options, country, toothNumbering, timeZone],
    buildQuery,
    watchedTables: MEMBER_TREATMENTS_TABLES,
    name: 'member:treatments',
  });
  return { ...list, rows: items, listKey: serializedKey, buildQuery, options };
};
