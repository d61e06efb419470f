/*
 * Renders the work tab of a lab's account over a test database and drives it as a user would.
 * `show` seeds three pieces of work, one partly paid, one for an archived patient and one
 * overpaid, and supplies the page context that the tab reads. Status changes are checked in the
 * database, while payment and filter changes are checked through the context's mocked callbacks.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import type { LabPageState } from '../labPage';
import { LabPageProvider, type useLabPage } from '../useLabPage';
import { LabWorkItemsTab } from './LabWorkItemsTab';

// Vitest hoists this call above the imports, so the tab already gets the test list although the
// import stands earlier.
vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // A function returned from `beforeEach` runs as cleanup after the test, so each test closes its
  // own clinic.
  return clinic.close;
});

const openPayment = vi.fn();
const setState = vi.fn();

const show = async () => {
  await clinic.insert(
    'patient_profiles',
    { id: 'layan', organization_id: 'clinic', first_name: 'ليان' },
    { id: 'omar', organization_id: 'clinic', first_name: 'عمر', archived_at: '2026-03-05T09:00:00.000Z' },
  );
  await clinic.insert('treatment_types', { id: 'type', name: 'زرعة' });
  const crown = { name: 'تاج', lab_id: 'noor', amount: 100, currency: 'USD', status: 'sent_to_lab' };
  const expense = { organization_id: 'clinic', kind: 'paid_by_organization_as_expense', currency: 'USD' };
  // Each id is shared by a treatment, its work and its payment. Of a cost of 100, paying 70 leaves
  // 30, paying 0 leaves it all, and paying 120 is 20 too much.
  for (const [id, patient, paid] of [
    ['owed', 'layan', 70],
    ['archived', 'omar', 0],
    ['overpaid', 'layan', 120],
  ] as const) {
    await clinic.insert('treatments', { id, patient_profile_id: patient, treatment_type_id: 'type' });
    await clinic.insert('lab_work_items', { ...crown, id, treatment_id: id, created_at: '2026-03-01T09:00:00.000Z' });
    await clinic.insert('transactions', {
      ...expense,
      id,
      lab_work_item_id: id,
      amount: paid,
      paid_at: '2026-03-02T09:00:00.000Z',
    });
  }
  // Cast by way of `Partial`, so the compiler still checks the fields given here but doesn't ask
  // for any that are left out.
  const page = {
    labId: 'noor',
    labName: 'مخبر النور',
    state: {} as LabPageState,
    setState,
    completelyEmptyTabs: { 'work-items': false, transactions: false },
    canPayLab: true,
    openPayment,
  } as Partial<ReturnType<typeof useLabPage>> as ReturnType<typeof useLabPage>;
  return clinic.show(
    <LabPageProvider value={page}>
      <LabWorkItemsTab />
    </LabPageProvider>,
  );
};

it('shows what is left to pay for each piece, and offers to pay it', async () => {
  const user = await show();
  const row = await screen.findByTestId('lab-work-owed');
  expect(row.textContent).toContain('30');
  expect(screen.getByTestId('lab-work-overpaid').textContent).toContain('مدفوع بزيادة');

  // The overpaid row still has a menu, since its treatment can be opened; only the entry for
  // paying must be absent.
  await user.click(screen.getByTestId('lab-work-menu-overpaid'));
  expect(within(await screen.findByRole('menu')).queryByText('تسديد دفعة')).toBeNull();
  // Closes the first menu, so that the entry clicked next can only come from the row `owed`.
  await user.keyboard('{Escape}');
  await user.click(screen.getByTestId('lab-work-menu-owed'));
  await user.click(await screen.findByText('تسديد دفعة'));
  expect(openPayment).toHaveBeenCalledWith({ id: 'owed', currency: 'USD' });
});

it('changes the status of work in its row, except for archived patients', async () => {
  const user = await show();
  const status = within(await screen.findByTestId('lab-work-owed')).getByTestId('lab-work-status');
  // The archived patient's row is there, but without the control that changes the status.
  expect(within(screen.getByTestId('lab-work-archived')).queryByTestId('lab-work-status')).toBeNull();
  await user.click(status);
  // One step down from `sent_to_lab` is expected to choose `received_by_lab`.
  await user.keyboard('{ArrowDown}{Enter}');
  // The write finishes some time after the key press, so the row is read again until it shows the
  // new status.
  await waitFor(async () => {
    const [item] = await clinic.db.selectFrom('lab_work_items').selectAll().where('id', '=', 'owed').execute();
    expect(item?.status).toBe('received_by_lab');
  });
});

it('leads from the alert to the overpaid work', async () => {
  const user = await show();
  const alert = await screen.findByTestId('lab-overpaid-alert');
  // Just one work is overpaid, so the count is said in words, without a digit.
  expect(alert.textContent).toContain('دُفع للمخبر أكثر من تكلفة عمل مخبري واحد (');
  await user.click(screen.getByTestId('lab-overpaid-alert-show'));
  // Under this filter the alert hides itself, as the list then shows only what it warned about.
  expect(setState).toHaveBeenCalledWith({ wPay: ['overpaid'] });
});
