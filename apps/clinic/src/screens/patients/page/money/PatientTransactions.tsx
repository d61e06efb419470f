/*
 * Fills the tab with a patient's money: balances on top, then the ledger, or a text that says why
 * there is nothing. One object from `usePatientMoney` decides which of these appear.
 */
import Banknote from 'lucide-react-native/icons/banknote';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { PatientBalanceCards } from '#/records/ledger/patientPage/PatientBalanceCards';
import { PatientLedger } from '#/records/ledger/patientPage/PatientLedger';
import { type PatientMoney, usePatientMoney } from '#/records/ledger/patientPage/usePatientMoney';
import { usePatientQuickPayment } from '#/records/payments/PatientQuickPaymentProvider';
import { ADD_PAYMENTS } from '#/records/payments/takePayment';
import { useSettleCreditLink } from '#/records/payments/useSettleCreditLink';

const noMoneyIcon = stateIcon(Banknote);

const textsFor = ({ readsOwn, readsOthers }: PatientMoney) => {
  // Goes first, so the general text wins whatever `readsOwn` says. The last text is left for a
  // member who reads neither.
  if (readsOthers) {
    return { title: 'لا معاملات مالية لهذا المريض', subtitle: 'تظهر هنا تكاليف معالجاته وما دفعه منها.' };
  }
  if (readsOwn) {
    return { title: 'لا مبالغ على معالجاتك', subtitle: 'تظهر هنا تكاليف معالجاتك لهذا المريض وما دفعه منها.' };
  }
  return {
    title: 'لا مبالغ لعرضها',
    subtitle: 'دفعات المرضى ليست ضمن صلاحياتك. يمكن للمالك منحها عند الحاجة.',
  };
};

/** Says that a patient has no transactions yet, or that the member may not see them. */
const NoPatientMoney = ({ money }: { money: PatientMoney }) => (
  <NonIdealState variant="compact" icon={noMoneyIcon} {...textsFor(money)} />
);

/** A patient's money: what is owed, what was paid and spent, and the way to record more. */
export function PatientTransactions() {
  const money = usePatientMoney();
  const { open } = usePatientQuickPayment();
  useSettleCreditLink();
  if (money.isLoading) return null;
  // An empty tab doesn't prove that nothing is owed if the member can't read the payments of
  // others, so nothing can be recorded there. With filters, the emptiness may come from them, and
  // recording stays possible.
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
