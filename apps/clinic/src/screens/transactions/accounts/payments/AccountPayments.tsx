/*
 * Lists an account's payments by day, with search, filters, sums for the days, editing and export.
 * One query builder serves both the list and the export, and the sums use the same conditions, so
 * that the three agree on which payments belong here. The filters are owned by the caller, while
 * the search text is kept here under a key of the account. Rows pass through a check of the first
 * sync before the list, the sums and the export button get them.
 */
import Banknote from 'lucide-react-native/icons/banknote';
import type { ReactNode } from 'react';
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { FilterWords } from '#/components/lists/FilterWords';
import { NoRows } from '#/components/lists/NoRows';
import { useKeptState } from '#/components/lists/useKeptState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useSystem, useSystemStatus } from '#/library/data/liveQueries';
import type { ExportConfig, FetchRows } from '#/library/export/ExportConfig';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { DisplayOptionsButton } from '#/records/ledger/controls/DisplayOptionsButton';
import { sumsOfDays } from '#/records/ledger/daySums/sumsOfDays';
import { useSumsOfDays } from '#/records/ledger/daySums/useSumsOfDays';
import { useTransactionEditor } from '#/records/ledger/editing/useTransactionEditor';
import { useMoneyRows } from '#/records/ledger/list/useMoneyRows';
import { TransactionListContent } from '#/records/ledger/rows/TransactionListContent';
import { useConversionDisplayCurrency } from '#/records/money/rates/convertedTotals/useConversionDisplayCurrency';
import { ALL_PAYMENTS, usePartRemarkFor } from '#/records/team/usePartRemark';
import { searchForExport } from '#/records/treatments/list/treatmentExport';
import { AccountToolbar } from '../AccountToolbar';
import { paidLines } from './accountPaymentsExport';
import {
  type AccountPayment,
  createBuildAccountPaymentsQuery,
  decodeAccountPayment,
  type AccountPayments as Payments,
} from './createBuildAccountPaymentsQuery';

/**
 * One array for all renders, so that waiting for the sync doesn't hand a new `rows` to the list
 * and the sums each time.
 */
const NO_ROWS: readonly never[] = [];
const moneyIcon = stateIcon(Banknote);

type Props<Filters extends object> = {
  /** The lab or member whose account it is. */
  account: { kind: 'lab' | 'member'; id: string; name: string };
  /**
   * Gives the query its organization and conditions; the conditions are used again for the sums of
   * the days.
   */
  payments: Payments;
  /** The chosen filters of the payments. */
  filters: Filters;
  /**
   * Counts the filters only. The search is added to it where the empty list decides what to say.
   */
  hasFilters: boolean;
  onClearFilters: () => void;
  pills: ReactNode;
  /**
   * The export describes the search like one more filter, though `filters` itself doesn't contain
   * it.
   */
  exportConfig: ExportConfig<AccountPayment, Filters & { search: string | null }>;
  /** Whether the account has no payments, even without filters. */
  isEmpty: boolean;
  /** Says in an account without payments what will be listed. */
  emptyText: string;
  /** Called after a payment to a lab was edited. */
  onExpenseCorrected?: (transactionId: string) => void;
};

/** What the clinic paid to a lab or a member, by day. */
export function AccountPayments<Filters extends object>({
  account: { kind, id, name },
  payments,
  filters,
  hasFilters,
  onClearFilters,
  pills,
  exportConfig,
  isEmpty,
  emptyText,
  onExpenseCorrected,
}: Props<Filters>) {
  const system = useSystem();
  const listName = `${kind}_transactions`;
  // Contains the ID, so each account keeps its own search text: lab "7" has "lab-transactions:7",
  // and its search is kept under "lab-transactions:7:search". `listName` has no ID, so usage is
  // tracked by kind of account.
  const placeKey = `${kind}-transactions:${id}`;
  const [searchText, setSearchText] = useKeptState(`${placeKey}:search`, '');
  useListSearchTracking(listName, searchText);
  const country = useHomeCountry();
  // Shared by the rows and the sums. The conditions of the payments aren't among these, so they
  // have to follow from values that are, such as `filters`. A new input of the query belongs here
  // too, as `country` does.
  const keys = [payments.organizationId, kind, id, filters, country];
  const buildQuery = createBuildAccountPaymentsQuery({ ...payments, country });
  const { rows: read, ...list } = useMoneyRows({ buildQuery, keys, searchText, name: `${kind}-transactions:list` });
  // Nothing is listed during the first sync: a part of the payments would pass for all of them.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  // The sums and the export's `isEmpty` use these rows as well, so they also see nothing until the
  // sync is complete.
  const rows = isSynced ? read : NO_ROWS;
  // The chosen currency reaches three places: the sums of the days, the display options and the
  // closing lines of the exported file.
  const [displayCurrency, setDisplayCurrency] = useConversionDisplayCurrency();
  const daySums = useSumsOfDays({
    createBuildQuery: (days) => (clinic) => sumsOfDays(clinic, { ...days, conditions: payments.conditions }),
    keys,
    searchText,
    displayCurrency,
    rows,
  });
  // Called even if the remark is then dropped, because hooks have to run in the same order on
  // every render.
  const partRemark = usePartRemarkFor('المعاملات', ALL_PAYMENTS);
  // Members can read all that they were paid, or else don't get here.
  const remarks = usePermissionChecker()?.memberId === id ? undefined : partRemark;
  const { edit, canEdit, layers } = useTransactionEditor({ onExpenseCorrected });
  // Reads the rows anew instead of exporting `rows`, which is loaded page by page and may hold
  // only the beginning of the list. The query and the search text are those of the list, so the
  // file matches what is shown.
  const fetchRows: FetchRows<AccountPayment> = (toItem, steps) =>
    fetchAllDatabaseListRows({
      ...system,
      table: 'transactions',
      buildQuery,
      filterText: searchText.trim(),
      // The export's `toItem` expects a decoded payment, so each raw row is decoded first.
      toItem: (row) => toItem(decodeAccountPayment(row)),
      ...steps,
    });
  // `isEmpty` and an empty `rows` differ: an account without payments loses its toolbar, while one
  // whose filters match nothing keeps it, so that they can still be changed.
  return (
    <>
      <TransactionListContent
        rows={rows}
        isByDay
        known={kind}
        searchTerm={list.searchTerm}
        daySums={daySums}
        onEdit={edit}
        canEdit={canEdit}
        ListHeaderComponent={
          isEmpty ? undefined : (
            <AccountToolbar
              search={{
                value: searchText,
                onChangeText: setSearchText,
                label: 'بحث في الدفعات',
                testID: `${kind}-transactions-search`,
              }}
              pills={pills}
              options={
                <DisplayOptionsButton displayCurrency={displayCurrency} onDisplayCurrencyChange={setDisplayCurrency} />
              }
              exportButton={
                <ExportMenuButton
                  config={{ ...exportConfig, closingLines: paidLines(displayCurrency) }}
                  filters={{ ...filters, search: searchForExport(searchText) }}
                  fetchRows={fetchRows}
                  whose={() => name}
                  remarks={remarks}
                  isEmpty={rows.length === 0}
                />
              }
              filterWords={
                <FilterWords
                  describers={exportConfig.filterDescribers}
                  filters={{ ...filters, search: null }}
                  onClear={onClearFilters}
                />
              }
            />
          )
        }
        ListEmptyComponent={
          <NoRows
            variant="compact"
            name="الدفعات"
            icon={moneyIcon}
            list={list}
            isFiltered={hasFilters || searchText !== ''}
            onClearFilters={() => {
              // Both have to go, since either can empty the list: with only the filters cleared, a
              // search could still hide everything. Clearing from the filter words in the toolbar
              // leaves the search alone.
              setSearchText('');
              onClearFilters();
            }}
            clearTestID={`${kind}-transactions-clear-filters`}
          >
            <NonIdealState variant="compact" icon={moneyIcon} title="لا دفعات بعد" subtitle={emptyText} />
          </NoRows>
        }
        placeKey={placeKey}
        listKey={list.listKey}
        onEndReached={list.fetchNextPage}
        testID={`${kind}-transactions`}
      />
      {layers}
    </>
  );
}
