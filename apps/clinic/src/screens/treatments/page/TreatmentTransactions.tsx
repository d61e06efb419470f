import { PatientBalanceCards } from '#/records/ledger/patientPage/PatientBalanceCards';
import { PatientLedger } from '#/records/ledger/patientPage/PatientLedger';
import { usePatientMoney } from '#/records/ledger/patientPage/usePatientMoney';
import { usePageTreatment } from './pageTreatment';
import { useTreatmentActions } from './useTreatmentActions';

/** What was paid for a treatment and spent on it, what is left, and the way to record more. */
export function TreatmentTransactions() {
  const treatment = usePageTreatment();
  const money = usePatientMoney();
  const payment = useTreatmentActions({ treatment, canGoToPatient: false }).find(({ id }) => id === 'payment');
  if (!payment) return <PatientLedger />;
  if (money.isLoading) return null;
  const { label, icon, ability, isDisabled, isMain, actionType: action, onPress } = payment;
  const variant = isMain ? 'solid' : 'outline';
  return (
    <PatientLedger
      header={!money.isEmpty && <PatientBalanceCards money={money} />}
      quickPayment={{ label, icon, ability, isDisabled, variant, action, onPress }}
    />
  );
}
