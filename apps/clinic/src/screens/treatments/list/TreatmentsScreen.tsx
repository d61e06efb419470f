/*
 * Shows the clinic's treatments with search, filters, sorting, count and export. The outer
 * component holds the filters and remounts the inner one for another clinic; the inner one holds
 * the search text and passes both to the query, whose result drives the toolbar, the rows and the
 * empty state. Filters flow down from one place, so the pills, the words that describe them, the
 * export and the list agree with each other.
 */
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import { useState } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FilterWords } from '#/components/lists/FilterWords';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { ListToolbar } from '#/components/lists/ListToolbar';
import { NoRows } from '#/components/lists/NoRows';
import { SortMenu } from '#/components/lists/SortMenu';
import { useSearchField } from '#/components/lists/useSearchField';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ScreenHeader } from '#/components/ScreenHeader';
import { Text } from '#/components/Text';
import { useIsAtLeast } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useIsCompletelyEmpty } from '#/library/lists/paging/useIsCompletelyEmpty';
import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { OnlyOwnNote } from '#/records/team/OnlyOwnNote';
import { formatTreatmentCount } from '#/records/treatments/formatTreatmentCount';
import { TREATMENT_SORT_LABELS } from '#/records/treatments/list/treatmentSorts';
import { EMPTY_TREATMENTS_FILTERS, type TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';
import { TreatmentsFilterMemory } from './filters/TreatmentsFilterMemory';
import { TreatmentsFilterPills } from './filters/TreatmentsFilterPills';
import { TREATMENTS_LIST, useTreatmentsFilters } from './filters/useTreatmentsFilters';
import { TreatmentRows } from './TreatmentRows';
import { TreatmentsExportButton } from './TreatmentsExportButton';
import { treatmentsExportConfig } from './treatmentsExport';
import { useClinicTreatments, useTreatmentListSort } from './useClinicTreatments';

/**
 * Made once for the module, so that both empty states share one icon that stays the same between
 * renders.
 */
const treatmentIcon = stateIcon(ClipboardList);

/** All treatments of the clinic: searched, filtered, sorted, and linked to their pages. */
export function TreatmentsScreen() {
  const { organizationId } = useOrganization();
  // Outside of the boundary below, which remounts the list for another clinic: the filters reset themselves.
  const [filters, setFilters] = useTreatmentsFilters();
  // The filter memory stands beside the boundary, not in it, so it stays mounted while the list
  // suspends, fails or is remounted by its key.
  return (
    <>
      <TreatmentsFilterMemory organizationId={organizationId} />
      <ThemedSuspenseAndErrorBoundary key={organizationId}>
        <Treatments filters={filters} setFilters={setFilters} />
      </ThemedSuspenseAndErrorBoundary>
    </>
  );
}

type Props = { filters: TreatmentsFilters; setFilters: (filters: TreatmentsFilters) => void };

function Treatments({ filters, setFilters }: Props) {
  const isWide = useIsAtLeast('xl');
  const { locale, numberFormatter } = useLocale();
  // Lives below the keyed boundary, unlike the filters, so a change of clinic starts with an empty
  // search.
  const [searchText, setSearchText] = useState('');
  // The setter and `autoSort` are taken out, so that the rest can be spread into `SortMenu`, which
  // gets the setter under the name `onSelectionChange`.
  const { setSelection, autoSort: _, ...sorting } = useTreatmentListSort(filters);
  // What remains in `list` goes to `NoRows` as a whole, and its key, search term, count and paging
  // function are used one by one below.
  const { rows, ...list } = useClinicTreatments({ filters, searchText });
  // Until the first sync is complete, an empty list doesn't mean that there are no treatments.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  // A search counts as a filter too: without it, a search that finds nothing would look like a
  // clinic without treatments.
  const isFiltered = searchText !== '' || hasActiveFilters(filters);
  // Decides whether the search field is disabled and the pills are hidden. Loading, refreshing and
  // an unfinished sync are all passed as loading, since rows may still arrive in each of these
  // states. An empty result under a filter must not count either, or the controls to undo that
  // filter would be gone.
  const isCompletelyEmpty = useIsCompletelyEmpty({
    isLoading: list.isLoading || list.isRefreshing || !isSynced,
    rowCount: rows.length,
    hasActiveFilters: isFiltered,
  });
  // The rows report the index of an opened treatment to this tracker, which is bound to the
  // current search text.
  const { trackResultOpened } = useListSearchTracking(TREATMENTS_LIST, searchText);
  const search = useSearchField();

  // One element for two places: wide screens have it in the header, narrower ones in the toolbar,
  // and the opposite conditions on `isWide` keep it from showing twice. It is disabled or not by
  // the rows at hand, hence `isEmpty` follows `rows` and not the count.
  const exportButton = <TreatmentsExportButton filters={filters} searchText={searchText} isEmpty={rows.length === 0} />;

  return (
    <View className="flex-1 bg-background-0">
      <ScreenHeader title="المعالجات" onBack={null} headerRight={() => isWide && exportButton} />
      <ListToolbar
        search={{
          ref: search,
          value: searchText,
          onChangeText: setSearchText,
          label: 'بحث في المعالجات',
          isDisabled: isCompletelyEmpty,
          testID: 'treatment-search',
        }}
        pills={!isCompletelyEmpty && <TreatmentsFilterPills filters={filters} onChange={setFilters} />}
        exportButton={!isWide && exportButton}
        count={
          rows.length > 0 && (
            <Text testID="treatment-count" className="shrink-0 text-sm text-typography-500">
              {list.filteredCount ? formatTreatmentCount(list.filteredCount, numberFormatter.format) : ''}
            </Text>
          )
        }
        sortMenu={
          rows.length > 0 && (
            <SortMenu
              {...sorting}
              onSelectionChange={setSelection}
              labels={TREATMENT_SORT_LABELS}
              trackAs={TREATMENTS_LIST}
              testID="treatment-sort-trigger"
              accessibilityLabel="ترتيب المعالجات"
              triggerClassName="min-w-0 shrink"
            />
          )
        }
      />
      <OnlyOwnNote work="treatments" />
      <FilterWords
        describers={treatmentsExportConfig(locale).filterDescribers}
        filters={filters}
        onClear={() => setFilters(EMPTY_TREATMENTS_FILTERS)}
      />
      {rows.length > 0 ? (
        <View testID="treatments" className="flex-1">
          <TreatmentRows
            listKey={list.serializedKey}
            rows={rows}
            searchTerm={list.searchTerm}
            onOpen={trackResultOpened}
            onEndReached={list.fetchNextPage}
          />
        </View>
      ) : (
        <NoRows
          name="المعالجات"
          icon={treatmentIcon}
          list={list}
          isFiltered={isFiltered}
          onClearFilters={() => {
            // Both have to be reset, since either alone keeps `isFiltered` true. The clear action
            // of `FilterWords` above resets the filters only and leaves the search text as it is.
            setSearchText('');
            setFilters(EMPTY_TREATMENTS_FILTERS);
          }}
          clearTestID="clear-treatment-filters"
        >
          <NonIdealState
            icon={treatmentIcon}
            title="لا معالجات بعد"
            subtitle="تُضاف المعالجات من صفحة المريض، ثم تظهر كلّها هنا"
          />
        </NoRows>
      )}
      {!isSynced && rows.length > 0 && <InitialSyncIndicator name="المعالجات" />}
    </View>
  );
}
