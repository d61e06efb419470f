/*
 * Puts a patient's transactions, or those of one treatment, on the screen with a toolbar, sums per
 * day and the layers for editing and recording expenses. The filters and the kept search text go
 * together to the list, the day sums and the export, so that all three start from the same
 * selection. Rows pass a check of the first sync before they are counted, summed or drawn. Touch
 * and screen width decide where the triggers and the pills are placed; neither is rendered twice
 * at once.
 */
import Banknote from 'lucide-react-native/icons/banknote';
import { type ComponentProps, type ReactNode, Suspense } from 'react';
import { View } from 'react-native';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { NoRows } from '#/components/lists/NoRows';
import { useKeptState } from '#/components/lists/useKeptState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useIsAtLeast, useIsTouch } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useIsCompletelyEmpty } from '#/library/lists/paging/useIsCompletelyEmpty';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useConversionDisplayCurrency } from '#/records/money/rates/convertedTotals/useConversionDisplayCurrency';
import { PatientTabToolbar } from '#/records/patients/PatientTabToolbar';
import { useTreatmentTransactionAbility } from '#/records/treatments/transactionGates';
import { DisplayOptionsButton } from '../controls/DisplayOptionsButton';
import { ExpenseAndPaymentTriggers } from '../controls/ExpenseAndPaymentTriggers';
import { useDaySums } from '../daySums/useDaySums';
import { useTransactionEditor } from '../editing/useTransactionEditor';
import { useTransactionsList } from '../list/useTransactionsList';
import { TransactionListContent } from '../rows/TransactionListContent';
import { PatientTransactionsExportButton } from './PatientTransactionsExportButton';
import { PatientTransactionsPills } from './PatientTransactionsPills';
import { usePatientTransactionsFilters } from './usePatientTransactionsFilters';

/**
 * The import sits inside the callback, so loading this module does not request the layer's module.
 * The named export is passed on as `default`, the shape that lazy components expect.
 */
const ExpenseLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/expense/ExpenseLayer')).ExpenseLayer,
}));

/** The list's name in usage events. */
const PATIENT_TRANSACTIONS_LIST = 'patient_transactions';
/**
 * Goes to the list and to the export, so that both use the same order.
 */
const SORT = 'recentlyPaid';
/**
 * One shared array, so that `rows` keeps its identity between renders before the sync. A new `[]`
 * in each render would look like changed rows to anything that compares by reference.
 */
const NO_ROWS: readonly never[] = [];
/**
 * Created once outside the component, so that renders don't make a new icon; both empty states use
 * it.
 */
const moneyIcon = stateIcon(Banknote);

type Props = {
  /** The totals above the list. */
  header?: ReactNode;
  /** Takes a payment; absent if the member may not know what is left to pay. */
  quickPayment?: ComponentProps<typeof ExpenseAndPaymentTriggers>['quickPayment'];
  /** Whether the payment is the main floating button, because there is no treatment yet to have expenses. */
  isPaymentFirst?: boolean;
  /** Hides the buttons that record payments and expenses. */
  isReadOnly?: boolean;
  /** Shown while nothing was recorded yet. */
  children?: ReactNode;
};

/** The payments of a patient and the expenses for their treatments, or those of the treatment whose page is open. */
export function PatientLedger({ header, quickPayment, isPaymentFirst = false, isReadOnly = false, children }: Props) {
  const isTouch = useIsTouch();
  // From this width on, the pills share the toolbar's line. Below it they get a line of their own,
  // with other padding.
  const isOneLine = useIsAtLeast('xl');
  const { context, filters, hasFilters, clearFilters } = usePatientTransactionsFilters();
  const { patientId, treatmentId } = context;
  // The treatment wins over the patient: on the page of treatment `crown` of patient `rana` the
  // key is `patient-transactions:crown`, without a treatment `patient-transactions:rana`. So a
  // search on one page does not show up on the other.
  const placeKey = `patient-transactions:${treatmentId ?? patientId}`;
  const [searchText, setSearchText] = useKeptState(`${placeKey}:search`, '');
  // The rows are taken out under another name, so that `list` carries none and the code below has
  // to use the `rows` that passed the sync check.
  const { rows: read, ...list } = useTransactionsList({ filters, searchText, sort: SORT });
  // No rows before the first sync has completed: payments that are still missing would be asked for again.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  const rows = isSynced ? read : NO_ROWS;
  const [displayCurrency, setDisplayCurrency] = useConversionDisplayCurrency();
  const daySums = useDaySums({ filters, searchText, displayCurrency, rows });
  // Search text counts like a filter: a search without hits has to offer clearing, not claim that
  // nothing was recorded.
  const isNarrowed = hasFilters || searchText !== '';
  // A running refresh and an unfinished first sync are passed along, because zero rows prove
  // nothing while more may still arrive.
  const isCompletelyEmpty = useIsCompletelyEmpty({
    isLoading: list.isLoading || list.isRefreshing,
    initial: !isSynced,
    rowCount: rows.length,
    hasActiveFilters: isNarrowed,
  });
  useListSearchTracking(PATIENT_TRANSACTIONS_LIST, searchText);

  const known = treatmentId ? 'treatment' : 'patient';
  const { edit, canEdit, layers } = useTransactionEditor({ known });
  // `isWanted` decides whether the layer is mounted at all, and `isOpen` is handed to it as a prop
  // once it is.
  const expense = useLazyLayer();
  const ability = useTreatmentTransactionAbility(treatmentId);
  // `false` renders as nothing, so the places that use this need no check of their own. On touch
  // it goes after the list, otherwise into the toolbar.
  const triggers = isSynced && !isReadOnly && (
    <ExpenseAndPaymentTriggers
      primaryOnTouch={isPaymentFirst ? 'quickPayment' : 'expense'}
      expense={{ ability, onPress: expense.open }}
      quickPayment={quickPayment}
    />
  );

  const pills = <PatientTransactionsPills className={isOneLine ? 'py-px' : 'px-edge pt-0'} />;
  // With nothing recorded there is nothing to search, filter or export, so just the triggers stay.
  // On touch the whole toolbar is left out, because the triggers are outside it there.
  const toolbar = isCompletelyEmpty ? (
    !isTouch && <PatientTabToolbar>{triggers}</PatientTabToolbar>
  ) : (
    <>
      <PatientTabToolbar
        search={{
          value: searchText,
          onChangeText: setSearchText,
          label: 'بحث في المعاملات',
          testID: 'patient-transactions-search',
        }}
      >
        {isOneLine && <View className="min-w-0 flex-1">{pills}</View>}
        <DisplayOptionsButton displayCurrency={displayCurrency} onDisplayCurrencyChange={setDisplayCurrency} />
        <PatientTransactionsExportButton {...{ patientId, filters, searchText, displayCurrency }} sort={SORT} />
        {!isTouch && triggers}
      </PatientTabToolbar>
      {!isOneLine && pills}
    </>
  );
  // Both have to be reset, since either one alone keeps `isNarrowed` true.
  const clear = () => {
    setSearchText('');
    clearFilters();
  };
  return (
    <>
      <TransactionListContent
        rows={rows}
        isByDay
        known={known}
        searchTerm={list.searchTerm}
        daySums={daySums}
        onEdit={edit}
        canEdit={canEdit}
        ListHeaderComponent={
          <>
            {header}
            {toolbar}
          </>
        }
        ListEmptyComponent={
          <NoRows
            variant="compact"
            name="المعاملات المالية"
            icon={moneyIcon}
            list={list}
            isFiltered={isNarrowed}
            onClearFilters={clear}
            clearTestID="patient-transactions-clear-filters"
          >
            {children || (
              <NonIdealState
                variant="compact"
                icon={moneyIcon}
                title="لا معاملات بعد"
                subtitle={`تظهر هنا دفعات المريض ونفقات العيادة على ${treatmentId ? 'هذه المعالجة' : 'معالجاته'}.`}
              />
            )}
          </NoRows>
        }
        placeKey={placeKey}
        listKey={list.listKey}
        onEndReached={list.fetchNextPage}
        testID="patient-transactions"
      />
      {isTouch && triggers}
      {layers}
      <Suspense fallback={null}>
        {expense.isWanted && (
          <ExpenseLayer
            patientId={patientId}
            treatmentId={treatmentId}
            isOpen={expense.isOpen}
            onClose={expense.close}
          />
        )}
      </Suspense>
    </>
  );
}
