/*
 * Runs the payment button and the figures of a treatment's page against a test clinic's database.
 * Each test adds a treatment with a price and a paid sum, renders it inside the permission and
 * action handle providers, and compares the texts with what the sums leave to pay. The last test
 * presses the buttons too, and reads the transactions table to see what the presses wrote.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { dismissQuestions } from '#/device/alert/questions';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { addPaidTreatment } from '#test/addPaidTreatment';
import { openTestClinic } from '#test/openTestClinic';
import type { PageTreatment } from './pageTreatment';
import { TreatmentActionHandlesProvider } from './TreatmentActionHandles';
import { TreatmentFigures } from './TreatmentFigures';
import { TreatmentHeaderActions } from './TreatmentHeaderActions';
import { useTreatmentActions } from './useTreatmentActions';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Vitest runs a function that beforeEach returns after each test. An open question is dismissed
  // before the clinic beneath it closes.
  return async () => {
    dismissQuestions();
    await clinic.close();
  };
});

const onDeleted = vi.fn();

/**
 * The hook reads its handles from context, so it must be called in a component below
 * TreatmentActionHandlesProvider, not in the test itself.
 */
const Head = ({ treatment }: { treatment: PageTreatment }) => (
  <>
    <TreatmentFigures treatment={treatment} />
    <TreatmentHeaderActions actions={useTreatmentActions({ treatment, canGoToPatient: true })} />
  </>
);

/**
 * The one flag answers for every ability. With false, useTreatmentBill reads no payment state, and
 * so no payment is offered.
 */
const show = async (price: number | null, paid: number, mayRead = true) => {
  const treatment = await addPaidTreatment(clinic.db, price, paid);
  const page = { ...treatment, isOwn: false, treatment_type_name: 'تاج', tooth_ids: [] } as unknown as PageTreatment;
  return clinic.show(
    <PermissionCheckerContext value={{ memberId: 'me', can: () => mayRead } as unknown as PermissionChecker}>
      <TreatmentActionHandlesProvider treatment={page} onDeleted={onDeleted}>
        <Head treatment={page} />
      </TreatmentActionHandlesProvider>
    </PermissionCheckerContext>,
  );
};
const button = () => screen.queryByTestId<HTMLButtonElement>('treatment-action-payment');

// In two patterns [^م]* bars that letter around the amount, so a paid or remaining sum told in
// addition fails the match. Paying 130 for 100 must tell the 30 that are too much.
it.each<[string, number | null, paid: number, mayRead: boolean, figures: RegExp | undefined, button?: string]>([
  ['nothing was paid', 100, 0, true, /^المبلغ.*100.*المتبقي.*100/, 'قبض دفعة'],
  ['it is paid', 100, 100, true, /^المبلغ[^م]*100[^م]*مدفوعة بالكامل$/],
  ['too much was paid', 100, 130, true, /المدفوع.*130.*مدفوع زيادة.*30/, 'تحويل الزيادة إلى رصيد'],
  ['the member reads no payments', 100, 100, false, /^المبلغ[^م]*100[^م]*$/],
  ['its price is hidden', null, 0, true, undefined],
])(
  'says once what is left, and offers what can be done about it when %s',
  async (_, price, paid, mayRead, told, label) => {
    await show(price, paid, mayRead);
    // The edit action is in the list whatever the payment state, so every row can wait for it,
    // also those without a payment button.
    await screen.findByTestId('treatment-action-edit');
    const figures = () => screen.queryByTestId('treatment-figures')?.textContent;
    await waitFor(() => (told ? expect(figures()).toMatch(told) : expect(figures()).toBeUndefined()));
    expect(button()?.textContent).toBe(label);
  },
);

it('offers to make credit of what was paid too much, and leaves the page of a deleted treatment', async () => {
  const user = await show(100, 130);
  await user.click(await screen.findByTestId('treatment-action-payment'));
  const question = within(await screen.findByTestId('question-dialog'));
  await user.click(question.getByText('تحويل الزيادة إلى رصيد'));
  const kinds = async () =>
    (await clinic.db.selectFrom('transactions').select(['kind', 'amount']).orderBy('amount').execute()).map(
      Object.values,
    );
  // The 130 paid are split: 100 stay a payment for the treatment, and 30 become credit. Sorting by
  // amount puts the credit first.
  await waitFor(async () =>
    expect(await kinds()).toEqual([
      ['paid_by_patient_as_credit', 30],
      ['paid_by_patient_to_organization', 100],
    ]),
  );

  await user.click(screen.getByTestId('treatment-action-delete'));
  await user.click(await screen.findByText('حذف المعالجة ودفعاتها'));
  await waitFor(() => expect(onDeleted).toHaveBeenCalledOnce());
  // Deleting takes the 100 along with the treatment, but the converted 30 stay the patient's.
  expect(await kinds()).toEqual([['paid_by_patient_as_credit', 30]]);
});
