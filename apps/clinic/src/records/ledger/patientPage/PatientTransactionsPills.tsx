/*
 * Connects the general filter pills to the filters of the patient's page. Values and changes both
 * go through `usePatientTransactionsFilters`, so the pills hold no state of their own.
 */
import { TabSwipeLockArea } from '#/components/tabs/TabSwipeLockArea';
import { useCan } from '#/library/permissions/useCan';
import { TransactionFilterPills } from '../filters/TransactionFilterPills';
import type { TransactionType } from '../transactionFilters';
import { usePatientTransactionsFilters } from './usePatientTransactionsFilters';

/** Transfers between wallets have no patient. */
const HIDDEN_TYPES: readonly TransactionType[] = ['transfer'];

/** The filters of the transactions on a patient's or treatment's page. */
export function PatientTransactionsPills({ className }: { className?: string }) {
  // Read before the permission check, because hooks have to run in the same order in each render,
  // also when nothing is shown.
  const { filters, setFilters, hiddenFields } = usePatientTransactionsFilters();
  // Members who may read no transactions get no pills.
  if (!useCan({ on: 'transactions', action: 'read_any' }).ok) return null;
  return (
    <TabSwipeLockArea>
      <TransactionFilterPills
        state={filters}
        onChange={setFilters}
        hiddenFields={hiddenFields}
        hiddenTransactionTypes={HIDDEN_TYPES}
        dateLabel="تاريخ الدفع"
        trackAs="patient_transactions"
        testID="patient-transactions"
        className={className}
      />
    </TabSwipeLockArea>
  );
}
