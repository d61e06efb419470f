import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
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
beforeEach(async () => {
  clinic = await openTestClinic();
  await configureFts(clinic);
});
afterEach(() => clinic.close());

const textOf = (id: string) => screen.queryByTestId(id)?.textContent;

it('counts what was paid for this treatment alone, and offers to make credit of what was too much', async () => {
  const treatment = await addPaidTreatment(clinic.db, 100, 130);
  const patientId = treatment.patient_profile_id;
  await clinic.insert('patient_profiles', { id: patientId, organization_id: 'clinic' });
  await clinic.insert('treatments', { id: 'other', patient_profile_id: patientId, currency: 'USD', amount: 500 });
  const page = { ...treatment, isOwn: false, treatment_type_name: 'تاج', tooth_ids: [] } as unknown as PageTreatment;
  await clinic.show(
    <UserProvider value={{ userId: 'sami' } as UserContextValue}>
      <PermissionCheckerContext value={{ memberId: 'me', can: () => true } as unknown as PermissionChecker}>
        <EmbeddedAddress>
          <PatientIdProvider patientId={patientId}>
            <ImpliedContextProvider treatmentId={treatment.id}>
              <PageTreatmentProvider value={page}>
                <TreatmentActionHandlesProvider treatment={page} onDeleted={() => {}}>
                  <TreatmentTransactions />
                </TreatmentActionHandlesProvider>
              </PageTreatmentProvider>
            </ImpliedContextProvider>
          </PatientIdProvider>
        </EmbeddedAddress>
      </PermissionCheckerContext>
    </UserProvider>,
  );
  await waitFor(() => expect(textOf('patient-balance')).toMatch(/^مدفوع زيادة.*30.*المدفوع 130 من 100رصيد المريض/));
  await waitFor(() => expect(textOf('patient-credit-overpaid-USD')).toContain('30'));
  expect(screen.getByTestId('convert-overpayments-to-credit')).toBeTruthy();
});
