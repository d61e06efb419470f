import { Suspense } from 'react';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { useOrganization } from '#/library/user/organizationContext';
import { ExpenseAndPaymentTriggers } from '#/records/ledger/controls/ExpenseAndPaymentTriggers';
import { ADD_EXPENSES } from '#/records/payments/recordExpense';
import { ADD_PAYMENTS } from '#/records/payments/takePayment';

const QuickPaymentLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/quickPayment/QuickPaymentLayer')).QuickPaymentLayer,
}));
const ExpenseLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/expense/ExpenseLayer')).ExpenseLayer,
}));

/** Records what the clinic gets and what it spends: the triggers, and the forms that they open. */
export const useRecordMoney = () => {
  const { organizationId } = useOrganization();
  const payment = useLazyLayer();
  const expense = useLazyLayer();
  return {
    takePayment: payment.open,
    recordExpense: expense.open,
    triggers: (
      <ExpenseAndPaymentTriggers
        expense={{ ability: ADD_EXPENSES, onPress: expense.open }}
        quickPayment={{ ability: ADD_PAYMENTS, onPress: payment.open }}
      />
    ),
    layers: (
      <Suspense fallback={null}>
        {payment.isWanted && (
          <QuickPaymentLayer organizationId={organizationId} isOpen={payment.isOpen} onClose={payment.close} />
        )}
        {expense.isWanted && <ExpenseLayer isOpen={expense.isOpen} onClose={expense.close} />}
      </Suspense>
    ),
  };
};
