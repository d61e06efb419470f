/*
 * Shows the clinic's ledger with its toolbar, and keeps the state that the parts share. Filters
 * come from above the boundary; the search text and the sort live within it. These three feed the
 * list and the export, and the first two also feed the sums of the days. What the list returns
 * then decides which controls are shown: an empty list hides the sorting, and a completely empty
 * one also hides the filters and disables the search.
 */
import ReceiptText from 'lucide-react-native/icons/receipt-text';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FilterWords } from '#/components/lists/FilterWords';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { ListToolbar } from '#/components/lists/ListToolbar';
import { NoRows } from '#/components/lists/NoRows';
import { SortMenu } from '#/components/lists/SortMenu';
import { useSearchField } from '#/components/lists/useSearchField';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { TwoPanelLayoutHeader } from '#/components/panels/TwoPanelLayoutHeader';
import { useIsAtLeast, useIsTouch } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useIsCompletelyEmpty } from '#/library/lists/paging/useIsCompletelyEmpty';
import { useNewRecordLink } from '#/library/lists/urlState/useNewRecordLink';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { DisplayOptionsButton } from '#/records/ledger/controls/DisplayOptionsButton';
import { useDaySums } from '#/records/ledger/daySums/useDaySums';
import { useTransactionEditor } from '#/records/ledger/editing/useTransactionEditor';
import { getTransactionFilterDescribers } from '#/records/ledger/export/getTransactionFilterDescribers';
import { TransactionFilterPills } from '#/records/ledger/filters/TransactionFilterPills';
import type { TransactionListRow } from '#/records/ledger/list/TransactionListRow';
import { isDayGroupedSort, TRANSACTION_SORT_LABELS } from '#/records/ledger/list/transactionSorts';
import { useAllTransactionsListSort } from '#/records/ledger/list/useAllTransactionsListSort';
import { useTransactionsList } from '#/records/ledger/list/useTransactionsList';
import { TransactionListContent } from '#/records/ledger/rows/TransactionListContent';
import { useStartClinicTexts } from '#/records/ledger/rows/useClinicTexts';
import {
  EMPTY_TRANSACTION_FILTERS,
  hasActiveTransactionFilters,
  type TransactionFilters,
} from '#/records/ledger/transactionFilters';
import { useConversionDisplayCurrency } from '#/records/money/rates/convertedTotals/useConversionDisplayCurrency';
import { ADD_EXPENSES } from '#/records/payments/recordExpense';
import { ADD_PAYMENTS } from '#/records/payments/takePayment';
import { OnlyOwnNote } from '#/records/team/OnlyOwnNote';
import { isLedgerRead$ } from '../isLedgerRead';
import { useRecordMoney } from '../useRecordMoney';
import { AllTransactionsExportButton } from './AllTransactionsExportButton';
import { AllTransactionsFilterMemory } from './AllTransactionsFilterMemory';
import { useAllTransactionsFilters } from './useAllTransactionsFilters';

/** The list's name in usage events. */
const ALL_TRANSACTIONS_LIST = 'transactions';

/**
 * One shared array, so that the day sums get the same value at each render while the list isn't
 * grouped by day. A new [] each time would look like a change.
 */
const NO_ROWS: readonly TransactionListRow[] = [];

/**
 * Made once, outside of rendering, and used by both empty states below.
 */
const ledgerIcon = stateIcon(ReceiptText);

/** All that the clinic got and spent: searched, filtered, sorted and corrected. */
export function AllTransactions() {
  const { organizationId } = useOrganization();
  // Outside of the boundary below, which remounts the list for another clinic: the filters reset themselves.
  const [filters, setFilters] = useAllTransactionsFilters();
  // The key gives each clinic its own Ledger, so the search text typed for one clinic is gone in
  // the next. The filter memory stands outside the boundary and stays mounted even while the list
  // is suspended or has failed.
  return (
    <>
      <AllTransactionsFilterMemory organizationId={organizationId} />
      <ThemedSuspenseAndErrorBoundary key={organizationId}>
        <Ledger filters={filters} setFilters={setFilters} />
      </ThemedSuspenseAndErrorBoundary>
    </>
  );
}

type Props = { filters: TransactionFilters; setFilters: (filters: TransactionFilters) => void };

function Ledger({ filters, setFilters }: Props) {
  useStartClinicTexts();
  const isTouch = useIsTouch();
  const isWide = useIsAtLeast('xl');
  const { locale } = useLocale();
  const [searchText, setSearchText] = useState('');
  const [displayCurrency, setDisplayCurrency] = useConversionDisplayCurrency();
  // `autoSort` is taken out because the rest is spread into the SortMenu, and `setSelection`
  // because the menu takes it under another name. `sort` stays in the rest, since the menu gets it
  // too.
  const { setSelection, autoSort: _, ...sorting } = useAllTransactionsListSort(filters);
  const { sort } = sorting;
  // Decides three things together: whether sums are worked out for the rows, whether the display
  // options are offered, and whether the list is drawn in days. They must agree, or sums would be
  // offered for days that aren't shown.
  const isByDay = isDayGroupedSort(sort);
  // The rows are taken out, and the rest goes on as `list`. Matches in the rows are marked with
  // the `searchTerm` that comes back from here, not with the text in the field.
  const { rows, ...list } = useTransactionsList({ filters, searchText, sort });
  const isRead = !list.isLoading;
  // Only ever sets the flag: when the list loads again later, it stays true. It is written in an
  // effect because it is state shared outside of this component, which rendering must not change.
  useEffect(() => {
    if (isRead) isLedgerRead$.set(true);
  }, [isRead]);
  // The hook has to run at every render, so a sort that isn't by day hands it no rows instead of
  // skipping it.
  const daySums = useDaySums({ filters, searchText, displayCurrency, rows: isByDay ? rows : NO_ROWS });
  // Until the first sync is complete, an empty list doesn't mean that there are no transactions.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  // A search counts as a filter here, even one of spaces only, as the text isn't trimmed.
  const isFiltered = searchText !== '' || hasActiveTransactionFilters(filters);
  const isEmpty = rows.length === 0;
  // Stricter than `isEmpty`. When a search finds nothing, `isEmpty` is true and the sort menu
  // goes, but the search field and the filter pills have to stay usable, or nobody could undo what
  // hid the rows. Loading, refreshing and an unfinished first sync all count as not knowing yet.
  const isCompletelyEmpty = useIsCompletelyEmpty({
    isLoading: list.isLoading || list.isRefreshing || !isSynced,
    rowCount: rows.length,
    hasActiveFilters: isFiltered,
  });
  useListSearchTracking(ALL_TRANSACTIONS_LIST, searchText);
  // `edit` and `canEdit` go to the rows, while `layers` has to be rendered as well, which happens
  // at the end of the view.
  const { edit, canEdit, layers } = useTransactionEditor({});
  const { takePayment, recordExpense, triggers } = useRecordMoney();
  useNewRecordLink('payment', ADD_PAYMENTS, takePayment);
  useNewRecordLink('expense', ADD_EXPENSES, recordExpense);
  const search = useSearchField();

  // Built once and placed once: in the header on wide screens, in the toolbar on others. The
  // triggers for new records are split in the same way, but by touch: at the end of the view with
  // it, in the header without.
  const exportButton = <AllTransactionsExportButton {...{ filters, searchText, sort, displayCurrency, isEmpty }} />;

  return (
    <View className="flex-1 bg-background-0">
      <TwoPanelLayoutHeader
        title="كل المعاملات"
        back={{ href: '/transactions' }}
        headerRight={() => (
          <View className="flex-row items-center gap-2">
            {isWide && exportButton}
            {!isTouch && triggers}
          </View>
        )}
      />
      <ListToolbar
        search={{
          ref: search,
          value: searchText,
          onChangeText: setSearchText,
          label: 'بحث في المعاملات',
          isDisabled: isCompletelyEmpty,
          testID: 'transaction-search',
        }}
        pills={
          !isCompletelyEmpty && (
            <TransactionFilterPills
              isListRead={isRead}
              state={filters}
              onChange={setFilters}
              trackAs={ALL_TRANSACTIONS_LIST}
              testID="transaction-filters"
              className="px-edge"
            />
          )
        }
        options={
          !isEmpty &&
          isByDay && (
            <DisplayOptionsButton displayCurrency={displayCurrency} onDisplayCurrencyChange={setDisplayCurrency} />
          )
        }
        exportButton={!isWide && exportButton}
        sortMenu={
          !isEmpty && (
            <SortMenu
              {...sorting}
              onSelectionChange={setSelection}
              labels={TRANSACTION_SORT_LABELS}
              trackAs={ALL_TRANSACTIONS_LIST}
              testID="transaction-sort-trigger"
              accessibilityLabel="ترتيب المعاملات"
              triggerClassName="min-w-0 shrink"
            />
          )
        }
      />
      <OnlyOwnNote work="transactions" />
      <FilterWords
        describers={getTransactionFilterDescribers(locale)}
        filters={filters}
        onClear={() => setFilters(EMPTY_TRANSACTION_FILTERS)}
      />
      {isEmpty ? (
        <NoRows
          name="المعاملات"
          icon={ledgerIcon}
          list={list}
          isFiltered={isFiltered}
          onClearFilters={() => {
            // Both have to be cleared, since either of them alone keeps the list filtered. The
            // button of the filter words above clears the filters only and leaves the search as it
            // is.
            setSearchText('');
            setFilters(EMPTY_TRANSACTION_FILTERS);
          }}
          clearTestID="clear-transaction-filters"
        >
          <NonIdealState
            icon={ledgerIcon}
            title="لا معاملات بعد"
            subtitle="تظهر هنا كلّ دفعة تقبضها العيادة وكلّ نفقة تسجّلها"
          />
        </NoRows>
      ) : (
        <TransactionListContent
          rows={rows}
          isByDay={isByDay}
          daySums={daySums}
          searchTerm={list.searchTerm}
          onEdit={edit}
          canEdit={canEdit}
          placeKey="transactions"
          listKey={list.listKey}
          onEndReached={list.fetchNextPage}
          testID="transactions"
        />
      )}
      {!isSynced && !isEmpty && <InitialSyncIndicator name="المعاملات" />}
      {isTouch && triggers}
      {layers}
    </View>
  );
}
