/*
 * Renders the treatments of one patient and checks which money actions the row menu offers and
 * whether the overpayment notice appears. Each case sets the sum paid on a treatment of 100 and
 * the member's rights, then opens the menu and compares.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { screen } from '@testing-library/react';
import { Suspense } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { dismissQuestions } from '#/device/alert/questions';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { PatientIdProvider } from '#/records/patients/PatientIdProvider';
import { addPaidTreatment } from '#test/addPaidTreatment';
import { openTestClinic } from '#test/openTestClinic';
import { PatientTreatments } from './PatientTreatments';

vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
// The returned function is the cleanup that vitest runs after each test. Open questions are
// dismissed before the clinic closes, so none carries over into the next case.
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.db
    .insertInto('patient_profiles')
    .values({ id: 'samer', organization_id: 'clinic' } as StoredRow<'patient_profiles'>)
    .execute();
  return async () => {
    dismissQuestions();
    await clinic.close();
  };
});

/**
 * Rights come from two places: mayRead is the answer of the context's checker to whatever it is
 * asked, while single rights are refused through the clinic.
 */
const show = async (paid: number, mayRead = true) => {
  await addPaidTreatment(clinic.db, 100, paid);
  const user = await clinic.show(
    <PermissionCheckerContext value={{ memberId: 'me', can: () => mayRead } as unknown as PermissionChecker}>
      <EmbeddedAddress>
        <PatientIdProvider patientId="samer">
          <Suspense fallback={null}>
            <PatientTreatments />
          </Suspense>
        </PatientIdProvider>
      </EmbeddedAddress>
    </PermissionCheckerContext>,
  );
  await user.click(await screen.findByTestId('treatment-row-menu'));
  // The edit entry is there in every case, so waiting for it shows that the menu is open. Without
  // this, an entry could seem absent just because it was not drawn yet.
  await screen.findByTestId('treatment-row-menu-edit');
};
/**
 * Asks in a fixed order, so the result says which entries exist and nothing about their order in
 * the menu.
 */
const offered = () =>
  ['payment', 'delete'].filter((entry) => screen.queryByTestId(`treatment-row-menu-${entry}`)).join();

// With 60 paid, 40 is left and payment is offered. With 100 nothing is left, and with 130 the
// surplus of 30 brings up the notice, provided the member may add transactions.
it.each<[string, paid: number, mayRead: boolean, refused: string[], string, isConvertible: boolean]>([
  ['something is left to pay', 60, true, [], 'payment,delete', false],
  ['it is paid in full', 100, true, [], 'delete', false],
  ['too much was paid', 130, true, [], 'delete', true],
  ['the member reads no payments', 60, false, [], 'delete', false],
  ['the member may take no payments', 60, true, ['non_own_transactions.add'], 'delete', false],
  ['the member may not turn it into credit', 130, true, ['non_own_transactions.add'], 'delete', false],
  ['the member may not delete treatments', 60, true, ['non_own_treatments.delete'], 'payment', false],
])(
  'offers what can be done with a treatment when %s',
  async (_what, paid, mayRead, refused, entries, isConvertible) => {
    // Must come before show, so that the first render already sees the refusals.
    for (const right of refused) clinic.refused.add(right);
    await show(paid, mayRead);
    expect(offered()).toBe(entries);
    expect(Boolean(screen.queryByTestId('treatment-overpaid-notice'))).toBe(isConvertible);
  },
);
