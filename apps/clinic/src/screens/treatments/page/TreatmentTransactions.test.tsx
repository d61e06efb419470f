/*
 * Checks the transactions tab against a real test database, with an overpaid treatment, a second
 * treatment and a credit deposit of the same patient. Without a filter the tab must leave out the
 * sums that the top of the page shows; once a period is set, it must show the sums for this
 * treatment. The providers around the tab supply the address, patient, treatment and permissions
 * that it reads from context.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Button, ButtonText } from '#/components/Button';
import { configureFts } from '#/library/data/search/configureFts';
import { EmbeddedAddress, useAddress } from '#/library/lists/urlState/address';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { PatientIdProvider } from '#/records/patients/PatientIdProvider';
import { ImpliedContextProvider } from '#/records/treatments/impliedContext';
import { addPaidTreatment } from '#test/addPaidTreatment';
import { openTestClinic } from '#test/openTestClinic';
import { type PageTreatment, PageTreatmentProvider } from './pageTreatment';
import { TreatmentActionHandlesProvider } from './TreatmentActionHandles';
import { TreatmentTransactions } from './TreatmentTransactions';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
// The search setup needs the opened database, so it runs second, and each test gets a clinic of
// its own.
beforeEach(async () => {
  clinic = await openTestClinic();
  await configureFts(clinic);
});
afterEach(() => clinic.close());

const textOf = (id: string) => screen.queryByTestId(id)?.textContent;

/** Narrows the list, as the pills do. */
function Period() {
  const { setParams } = useAddress();
  return (
    <Button onPress={() => setParams({ xTo: '2026-12-31' })}>
      <ButtonText>فترة</ButtonText>
    </Button>
  );
}

it('repeats none of the page’s figures, but counts those of a period, for this treatment alone', async () => {
  // A price of 100 with 130 paid leaves an excess of 30, the numbers expected at the end.
  const treatment = await addPaidTreatment(clinic.db, 100, 130);
  const patientId = treatment.patient_profile_id;
  await clinic.insert('patient_profiles', { id: patientId, organization_id: 'clinic' });
  // Same patient and currency, so its 500 would change the sums if they were taken over the
  // patient instead of the treatment.
  await clinic.insert('treatments', { id: 'other', patient_profile_id: patientId, currency: 'USD', amount: 500 });
  // Names no treatment. It gives the patient a credit of 20, which keeps the credit card visible
  // while the balances are left out.
  await clinic.insert('transactions', {
    id: 'deposit',
    kind: 'paid_by_patient_as_credit',
    patient_profile_id: patientId,
    amount: 20,
    currency: 'USD',
    paid_at: '2026-03-01',
  });
  // Has no condition, so both treatments get the same creation date, which lies before the end of
  // the period chosen later.
  await clinic.db.updateTable('treatments').set({ created_at: '2026-02-01T08:00:00Z' }).execute();
  const page = { ...treatment, isOwn: false, treatment_type_name: 'تاج', tooth_ids: [] } as unknown as PageTreatment;
  const user = await clinic.show(
    <UserProvider value={{ userId: 'sami' } as UserContextValue}>
      <PermissionCheckerContext value={{ memberId: 'me', can: () => true } as unknown as PermissionChecker}>
        <EmbeddedAddress>
          <PatientIdProvider patientId={patientId}>
            <ImpliedContextProvider treatmentId={treatment.id}>
              <PageTreatmentProvider value={page}>
                <TreatmentActionHandlesProvider treatment={page} onDeleted={() => {}}>
                  <Period />
                  <TreatmentTransactions />
                </TreatmentActionHandlesProvider>
              </PageTreatmentProvider>
            </ImpliedContextProvider>
          </PatientIdProvider>
        </EmbeddedAddress>
      </PermissionCheckerContext>
    </UserProvider>,
  );
  // Waiting for the credit and the expense button first gives the absence checks below their
  // meaning: before the data arrives, nothing would be found anyway.
  await waitFor(() => expect(textOf('patient-credit-amount-USD')).toContain('20'));
  await screen.findByTestId('record-expense-button');
  for (const id of ['patient-balance', 'convert-overpayments-to-credit', 'take-payment-button']) {
    expect(screen.queryByTestId(id)).toBeNull();
  }
  await user.click(screen.getByText('فترة'));
  // With a filter set the balances come back: excess 30, paid 130, price 100, in that order. The
  // pattern is anchored at the start, so the excess has to come first.
  await waitFor(() => expect(textOf('patient-balance')).toMatch(/^مدفوع زيادة.*30.*المدفوع.*130.*100/));
});
