/*
 * Opens the edit layer over a test database holding one payment with two paid rows, edits it as a
 * user would, and compares what is stored afterwards. `beforeEach` gives each test a new clinic,
 * `show` renders the layer and waits for its rows, and `stored` reads the result back. One test
 * follows a successful save, the other a save that fails because the payment vanished meanwhile.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import type { PaymentGroupBlock } from '../rows/transactionListItems';
import { PaymentGroupEditLayer } from './PaymentGroupEditLayer';

const MARCH = '2026-03-01T09:00:00.000Z';
let clinic: Awaited<ReturnType<typeof openTestClinic>>;

beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.insert('payment_groups', { id: 'group', kind: 'patient_payment', notes: 'دفعة أولى' });
  // Both rows share the group and the date, so a changed date must show up in both.
  const row = { payment_group_id: 'group', kind: 'paid_by_patient_to_organization', paid_at: MARCH, amount: 10 };
  await clinic.insert('transactions', { id: 'crown', ...row }, { id: 'filling', ...row });
});
afterEach(() => clinic.close());

const block = { id: 'group', kind: 'patient_payment', notes: 'دفعة أولى', paidAt: MARCH, createdByMemberId: null };

const show = async (isItemEditable = () => true) => {
  const onClose = vi.fn();
  const user = await clinic.show(
    <PaymentGroupEditLayer
      group={block as PaymentGroupBlock}
      onClose={onClose}
      isItemEditable={isItemEditable}
      renderRow={({ id }) => <p>{id}</p>}
    />,
  );
  // This label appears only once the rows are loaded. Until then the date is read-only, so typing
  // earlier would not reach it.
  await screen.findByText('تفصيل الدفعة (بندان)');
  return { user, onClose };
};
/**
 * Keeps only the day, as in "2026-04-02", so the time of day stored with a new date doesn't
 * matter.
 */
const stored = async () => ({
  notes: (await clinic.db.selectFrom('payment_groups').select('notes').execute())[0]?.notes,
  dates: (await clinic.db.selectFrom('transactions').select('paid_at').execute()).map((row) =>
    row.paid_at?.slice(0, 10),
  ),
});

it('changes the note, and the date of all rows', async () => {
  const { user, onClose } = await show();
  await user.type(screen.getByTestId('quick-payment-notes'), '!');
  const [date] = screen.getAllByLabelText(/دُفعت/);
  await user.clear(date as HTMLElement);
  // The day comes first: 2/4/2026 is stored as 2 April.
  await user.type(date as HTMLElement, '2/4/2026');
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await stored()).toEqual({ notes: 'دفعة أولى!', dates: ['2026-04-02', '2026-04-02'] });
  expect(clinic.track).toHaveBeenCalledWith('transaction:payment_group_edited', {
    paymentGroupId: 'group',
    dateChanged: true,
  });
});

it('says why nothing was saved, and keeps what was typed', async () => {
  const { user, onClose } = await show(() => false);
  screen.getByText(/لا يمكنك تغيير التاريخ/);
  await user.type(screen.getByTestId('quick-payment-notes'), '!');
  // The group is deleted after the form opened, so the changed note finds no group to update and
  // the save throws.
  await clinic.db.deleteFrom('payment_groups').execute();
  await user.click(screen.getByTestId('form-save'));
  await screen.findByText(/حُذفت هذه الدفعة/);
  expect(screen.getByTestId('quick-payment-notes')).toHaveProperty('value', 'دفعة أولى!');
  expect(onClose).not.toHaveBeenCalled();
});
