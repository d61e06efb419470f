import { PatientLedger } from '../../../records/ledger/patientPage/PatientLedger';
import { usePageTreatment } from './pageTreatment';
import { useTreatmentActions } from './useTreatmentActions';

/** What was paid for a treatment and spent on it, and the way to record more. */
export function TreatmentTransactions() {
  const treatment = usePageTreatment();
  const payment = useTreatmentActions({ treatment, canGoToPatient: false }).find(({ id }) => id === 'payment');
  if (!payment) return <PatientLedger />;
  const { label, icon, ability, isDisabled, isMain, actionType: action, onPress } = payment;
  const variant = isMain ? 'solid' : 'outline';
  return <PatientLedger quickPayment={{ label, icon, ability, isDisabled, variant, action, onPress }} />;
}
