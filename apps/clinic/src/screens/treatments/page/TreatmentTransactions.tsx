import { PatientBalanceCards } from '#/records/ledger/patientPage/PatientBalanceCards';
import { PatientLedger } from '#/records/ledger/patientPage/PatientLedger';
import { type PatientMoney, usePatientMoney } from '#/records/ledger/patientPage/usePatientMoney';
import { usePageTreatment } from './pageTreatment';
import { useTreatmentActions } from './useTreatmentActions';
import { useTreatmentBill } from './useTreatmentBill';

/**
 * Leaves out what the top of the page has already: the treatment's price, what is left to pay, and the offer to turn an
 * overpayment into credit. The sums of filtered payments stay, since they differ from those.
 */
const besideFigures = (money: PatientMoney): PatientMoney => ({
  ...money,
  balances: money.filters ? money.balances : [],
  credit: money.credit?.credit.length ? { ...money.credit, canOfferConversion: false } : null,
});

/** What was paid for a treatment and spent on it, and the way to record more. */
export function TreatmentTransactions() {
  const treatment = usePageTreatment();
  const money = besideFigures(usePatientMoney());
  const { isRead } = useTreatmentBill(treatment);
  const payment = useTreatmentActions({ treatment, canGoToPatient: false }).find(({ isMain }) => isMain);
  if (!isRead) return <PatientLedger />;
  if (money.isLoading) return null;
  return (
    <PatientLedger
      header={(money.filters || money.credit) && <PatientBalanceCards money={money} />}
      quickPayment={payment && { ability: payment.ability, onPress: payment.onPress }}
    />
  );
}
