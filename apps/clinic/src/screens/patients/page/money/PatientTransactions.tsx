import { PatientBalanceCards } from '#/records/ledger/patientPage/PatientBalanceCards';
import { PatientLedger } from '#/records/ledger/patientPage/PatientLedger';
import { usePatientMoney } from '#/records/ledger/patientPage/usePatientMoney';
import { usePatientQuickPayment } from '#/records/payments/PatientQuickPaymentProvider';
import { ADD_PAYMENTS } from '#/records/payments/takePayment';
import { useSettleCreditLink } from '#/records/payments/useSettleCreditLink';
import { NoPatientMoney } from './NoPatientMoney';

/** A patient's money: what is owed, what was paid and spent, and the way to record more. */
export function PatientTransactions() {
  const money = usePatientMoney();
  const { open } = usePatientQuickPayment();
  useSettleCreditLink();
  if (money.isLoading) return null;
  return (
    <PatientLedger
      header={!money.isEmpty && <PatientBalanceCards money={money} />}
      quickPayment={{ ability: ADD_PAYMENTS, onPress: open }}
      isPaymentFirst={money.balances.length === 0 && !money.filters}
      isReadOnly={money.isEmpty && !money.filters && !money.readsOthers}
    >
      {money.isEmpty && <NoPatientMoney money={money} />}
    </PatientLedger>
  );
}
