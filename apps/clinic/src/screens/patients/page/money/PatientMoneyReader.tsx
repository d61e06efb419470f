/*
 * Starts reading a patient's balance and the clinic's texts ahead of the tab that shows them. The
 * query is built from the current filters and the viewer, because a balance read for another scope
 * would be of no use to the tab.
 */
import { useStartLiveQuery } from '#/library/data/liveQueries';
import { createBuildPatientBalanceQuery } from '#/records/ledger/patientBalance/createBuildPatientBalanceQuery';
import { patientBalanceScope } from '#/records/ledger/patientPage/patientBalanceScope';
import { usePatientTransactionsFilters } from '#/records/ledger/patientPage/usePatientTransactionsFilters';
import { useStartClinicTexts } from '#/records/ledger/rows/useClinicTexts';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';

/** Renders nothing: prefetches what the tab with the patient's money waits for before it shows anything. */
export default function PatientMoneyReader() {
  const { context, state } = usePatientTransactionsFilters();
  const viewer = useTreatmentViewer();
  useStartLiveQuery(createBuildPatientBalanceQuery(patientBalanceScope(state, context), viewer), 'patient:balance');
  useStartClinicTexts();
  return null;
}
