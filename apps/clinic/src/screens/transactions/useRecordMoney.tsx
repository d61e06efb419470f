import { createContext, type ReactNode, Suspense, useContext, useEffect, useMemo } from 'react';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { ExpenseAndPaymentTriggers } from '#/records/ledger/controls/ExpenseAndPaymentTriggers';
import { ADD_EXPENSES } from '#/records/payments/recordExpense';
import { ADD_PAYMENTS } from '#/records/payments/takePayment';

const QuickPaymentLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/quickPayment/QuickPaymentLayer')).QuickPaymentLayer,
}));
const ExpenseLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/expense/ExpenseLayer')).ExpenseLayer,
}));

type RecordMoney = { takePayment: () => void; recordExpense: () => void };

const RecordMoneyContext = createContext<RecordMoney | null>(null);

/**
 * Holds the forms that record what the clinic gets and what it spends. It stands around the panels, which come and go
 * with the width of the window: an open form keeps what was typed.
 */
export function RecordMoneyProvider({ children }: { children: ReactNode }) {
  const { organizationId } = useNullableOrganization();
  const payment = useLazyLayer();
  const expense = useLazyLayer();
  const { open: takePayment, close: closePayment } = payment;
  const { open: recordExpense, close: closeExpense } = expense;
  const forms = useMemo(() => ({ takePayment, recordExpense }), [takePayment, recordExpense]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was begun in one clinic must not go on in another
  useEffect(
    () => () => {
      closePayment();
      closeExpense();
    },
    [organizationId, closePayment, closeExpense],
  );
  return (
    <RecordMoneyContext value={forms}>
      {children}
      {organizationId && (
        <Suspense fallback={null}>
          {payment.isWanted && (
            <QuickPaymentLayer organizationId={organizationId} isOpen={payment.isOpen} onClose={closePayment} />
          )}
          {expense.isWanted && <ExpenseLayer isOpen={expense.isOpen} onClose={closeExpense} />}
        </Suspense>
      )}
    </RecordMoneyContext>
  );
}

/** Opens the forms that record money; `triggers` are the buttons for that. */
export const useRecordMoney = () => {
  const forms = useContext(RecordMoneyContext);
  if (!forms) throw new Error('useRecordMoney must be used inside RecordMoneyProvider');
  return {
    ...forms,
    triggers: (
      <ExpenseAndPaymentTriggers
        expense={{ ability: ADD_EXPENSES, onPress: forms.recordExpense }}
        quickPayment={{ ability: ADD_PAYMENTS, onPress: forms.takePayment }}
      />
    ),
  };
};
