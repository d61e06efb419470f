import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { dismissQuestions } from '#/device/alert/questions';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { addPaidTreatment } from '#test/addPaidTreatment';
import { openTestClinic } from '#test/openTestClinic';
import type { PageTreatment } from './pageTreatment';
import { TreatmentActionHandlesProvider } from './TreatmentActionHandles';
import { TreatmentHeaderActions } from './TreatmentHeaderActions';
import { useTreatmentActions } from './useTreatmentActions';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  return async () => {
    dismissQuestions();
    await clinic.close();
  };
});

const onDeleted = vi.fn();

const Row = ({ treatment }: { treatment: PageTreatment }) => (
  <TreatmentHeaderActions actions={useTreatmentActions({ treatment, canGoToPatient: true })} />
);

const show = async (price: number | null, paid: number, mayRead = true) => {
  const treatment = await addPaidTreatment(clinic.db, price, paid);
  const page = { ...treatment, isOwn: false, treatment_type_name: 'تاج', tooth_ids: [] } as unknown as PageTreatment;
  return clinic.show(
    <PermissionCheckerContext value={{ memberId: 'me', can: () => mayRead } as unknown as PermissionChecker}>
      <TreatmentActionHandlesProvider treatment={page} onDeleted={onDeleted}>
        <Row treatment={page} />
      </TreatmentActionHandlesProvider>
    </PermissionCheckerContext>,
  );
};
const button = () => screen.queryByTestId<HTMLButtonElement>('treatment-action-payment');

it.each<[string, number | null, paid: number, mayRead: boolean, string | undefined, isDisabled?: boolean]>([
  ['nothing was paid', 100, 0, true, 'قبض دفعة', false],
  ['it is paid', 100, 100, true, 'مدفوعة بالكامل', true],
  ['too much was paid', 100, 130, true, 'مدفوع زيادة', false],
  ['the member reads no payments', 100, 100, false, undefined],
  ['its price is hidden', null, 0, true, undefined],
])('says what can be paid when %s', async (_what, price, paid, mayRead, label, isDisabled) => {
  await show(price, paid, mayRead);
  await screen.findByTestId('treatment-action-edit');
  await waitFor(() => expect(button()?.textContent).toBe(label));
  expect(button()?.disabled).toBe(isDisabled);
});

it('offers to make credit of what was paid too much, and leaves the page of a deleted treatment', async () => {
  const user = await show(100, 130);
  await waitFor(() => expect(button()?.textContent).toBe('مدفوع زيادة'));
  await user.click(button() as HTMLElement);
  await user.click(await screen.findByText('تحويل الزيادة إلى رصيد'));
  const kinds = async () =>
    (await clinic.db.selectFrom('transactions').select(['kind', 'amount']).orderBy('amount').execute()).map(
      Object.values,
    );
  await waitFor(async () =>
    expect(await kinds()).toEqual([
      ['paid_by_patient_as_credit', 30],
      ['paid_by_patient_to_organization', 100],
    ]),
  );

  await user.click(screen.getByTestId('treatment-action-delete'));
  await user.click(await screen.findByText('حذف المعالجة ودفعاتها'));
  await waitFor(() => expect(onDeleted).toHaveBeenCalledOnce());
  expect(await kinds()).toEqual([['paid_by_patient_as_credit', 30]]);
});
