import type { ComponentProps, ReactNode } from 'react';
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { FilterWords } from '#/components/lists/FilterWords';
import { NoRows } from '#/components/lists/NoRows';
import { PageList } from '#/components/lists/PageList';
import { NonIdealState, type stateIcon } from '#/components/NonIdealState';
import { useIsPainted } from '#/components/useIsPainted';
import { useSystemStatus } from '#/library/data/liveQueries';
import { AccountToolbar } from '../AccountToolbar';
import { AccountTableHead } from './AccountTableHead';

const NO_ROWS: readonly never[] = [];
const keyOf = ({ id }: { id: string }) => id;

type Search = { value: string; onChangeText: (text: string) => void; label: string; isDisabled: boolean };

type Props<Row extends { id: string }, Filters extends object> = {
  rows: readonly Row[];
  /** The paged list from which the rows come. */
  list: {
    listKey: string;
    isLoading: boolean;
    error: unknown;
    reload: () => Promise<unknown>;
    fetchNextPage: () => void;
  };
  renderItem: ComponentProps<typeof PageList<Row>>['renderItem'];
  columns: readonly string[];
  placeKey: string;
  search: Search;
  pills: ReactNode;
  exported: Omit<ComponentProps<typeof ExportMenuButton<Row, Filters>>, 'isEmpty'>;
  /** A warning about some of the rows. */
  alert: ReactNode;
  /** The filters that are named above the rows. */
  filters: object;
  hasFilters: boolean;
  onClearFilters: () => void;
  /** What the rows are called, and what is said where there are none. */
  name: string;
  empty: { icon: ReturnType<typeof stateIcon>; title: string; subtitle: string };
  nothingFound?: ComponentProps<typeof NoRows>['nothingFound'];
  testID: string;
};

/** The items for which a lab or a doctor is owed money. */
export function AccountTable<Row extends { id: string }, Filters extends object>({
  rows: read,
  list,
  renderItem,
  columns,
  placeKey,
  search,
  pills,
  exported,
  alert,
  filters,
  hasFilters,
  onClearFilters,
  name,
  empty,
  nothingFound,
  testID,
}: Props<Row, Filters>) {
  // The first sync brings payments after the work that they pay for: meanwhile too much would seem to be owed.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  const rows = isSynced ? read : NO_ROWS;
  // The alert comes after the rows, since its query adds up the whole account.
  const isListRead = useIsPainted(isSynced && !list.isLoading);
  return (
    <PageList
      rows={rows}
      keyOf={keyOf}
      renderItem={renderItem}
      estimatedItemSize={56}
      placeKey={placeKey}
      listKey={list.listKey}
      onEndReached={list.fetchNextPage}
      ListHeaderComponent={
        <>
          <AccountToolbar
            search={{ ...search, testID: `${testID}-search` }}
            pills={pills}
            exportButton={<ExportMenuButton {...exported} isEmpty={rows.length === 0} />}
            filterWords={
              <FilterWords describers={exported.config.filterDescribers} filters={filters} onClear={onClearFilters} />
            }
          />
          {isListRead && alert}
          {rows.length > 0 && <AccountTableHead columns={columns} />}
        </>
      }
      ListEmptyComponent={
        <NoRows
          variant="compact"
          name={name}
          icon={empty.icon}
          list={list}
          isFiltered={search.value !== '' || hasFilters}
          onClearFilters={() => {
            search.onChangeText('');
            onClearFilters();
          }}
          clearTestID={`${testID}-clear-filters`}
          nothingFound={nothingFound}
        >
          <NonIdealState variant="compact" {...empty} />
        </NoRows>
      }
      testID={testID}
    />
  );
}
