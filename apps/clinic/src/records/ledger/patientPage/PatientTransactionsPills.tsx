import { TabSwipeLockArea } from '#/components/tabs/TabSwipeLockArea';
import { useCan } from '#/library/permissions/useCan';
import { TransactionFilterPills } from '../filters/TransactionFilterPills';
import type { TransactionType } from '../transactionFilters';
import { usePatientTransactionsFilters } from './usePatientTransactionsFilters';

/** The clinic's wallets are no patient's matter. */
const HIDDEN_TYPES: readonly TransactionType[] = ['transfer'];

/** Narrows the money on the page of a patient or of a treatment. */
export function PatientTransactionsPills({ className }: { className?: string }) {
  const { filters, setFilters, hiddenFields } = usePatientTransactionsFilters();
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
