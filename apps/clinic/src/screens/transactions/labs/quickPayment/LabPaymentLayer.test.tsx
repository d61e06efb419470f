/*
 * Opens the form that pays a lab, types an amount, saves, and reads from the database which
 * transactions were written. The lab is owed 60 and 90 USD and 30 EUR, and an amount is divided
 * among the works of its currency. Payments by another device are inserted directly, so a test
 * decides with clinic.sync() when the form learns of them.
 */
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { LabPaymentLayer } from './LabPaymentLayer';

// Vitest moves this above the imports, so the layer already gets the test's list when it is
// loaded.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

const onClose = vi.fn();
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // The mock is shared by the tests. With calls left from an earlier one, waiting for onClose
  // would succeed at once.
  onClose.mockClear();
  clinic = await openTestClinic();
  await clinic.insert('patient_profiles', { id: 'huda', first_name: 'هدى', organization_id: 'clinic' });
  await clinic.insert('treatments', { id: 'treatment', patient_profile_id: 'huda', amount: 500, currency: 'USD' });
  const work = { lab_id: 'lab', treatment_id: 'treatment', currency: 'USD' };
  await clinic.insert(
    'lab_work_items',
    { ...work, id: 'crown', name: 'تاج', amount: 60, created_at: '2026-01-01' },
    { ...work, id: 'bridge', name: 'جسر', amount: 90, created_at: '2026-01-02' },
    { ...work, id: 'euros', name: 'وجه', amount: 30, currency: 'EUR', created_at: '2026-01-03' },
  );
});
afterEach(() => clinic.close());

/**
 * Writes past the form and doesn't sync, so an open form still shows the old remainder.
 */
const payByAnotherDevice = (lab_work_item_id: string, amount: number, currency = 'USD') =>
  clinic.insert('transactions', {
    id: `${lab_work_item_id} elsewhere`,
    lab_work_item_id,
    amount,
    currency,
    kind: 'paid_by_organization_as_expense',
    paid_at: '2026-02-01',
  });
const open = (props: Partial<Parameters<typeof LabPaymentLayer>[0]> = {}) =>
  clinic.show(
    <LabPaymentLayer labId="lab" organizationId="clinic" defaultCurrency="USD" isOpen onClose={onClose} {...props} />,
  );
const row = (id: string) => screen.findByTestId(`payable-${id}`);
const amount = () => screen.getByTestId('quick-payment-amount');
const save = () => screen.getByRole('button', { name: 'حفظ' });
const TOO_MUCH = 'لا يمكن أن يكون مجموع الدفعات أكبر من إجماليّ المبالغ المتبقّية للأعمال المخبرية';
/**
 * Sorted by amount, so the expectations don't depend on generated ids or on the order of writing.
 */
const paid = async () =>
  (await clinic.db.selectFrom('transactions').select(['lab_work_item_id', 'amount']).orderBy('amount').execute()).map(
    ({ lab_work_item_id, amount }) => [lab_work_item_id, amount],
  );

// Of the 100, the preselected bridge takes its full 90 and the crown the remaining 10. Without a
// preselection the older crown would come first, as the next test shows. Two rows prove that the
// second click wrote nothing.
it('pays first for the work that was asked for, and only once when "save" is pressed twice', async () => {
  const user = await open({ preselect: { id: 'bridge', currency: 'USD' } });
  expect((await row('crown')).textContent).toContain('هدى');
  await user.type(amount(), '100');
  await user.dblClick(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toEqual([
    ['crown', 10],
    ['bridge', 90],
  ]);
});

it('pays nothing that another device has paid meanwhile, and shows it', async () => {
  const user = await open();
  await row('crown');
  await user.type(amount(), '60');
  // The form still believes that 60 are open for the crown, but only 15 are.
  await payByAnotherDevice('crown', 45);
  await user.click(save());
  await screen.findByText(/تغيّر المبلغ المتبقّي/);
  // The save wrote nothing at all, not even the 15 that would have fitted.
  expect(await paid()).toEqual([['crown', 45]]);
  await clinic.sync();
  // Once synced, the crown shows 15 left. The amount is still 60, and the next save divides it
  // anew into 15 for the crown and 45 for the bridge.
  await waitFor(async () => expect((await row('crown')).textContent).toMatch(/باقٍ .?15/));
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toEqual([
    ['crown', 15],
    ['crown', 45],
    ['bridge', 45],
  ]);
});

it('shows what is left to pay by the account’s balance, and by how much a payment is more than that', async () => {
  // The bridge gets 42 more than its 90, and the euros 5 more than their 30. By balance, 150 − 132
  // = 18 USD are left, although the crown's 60 are unpaid.
  await payByAnotherDevice('bridge', 132);
  await payByAnotherDevice('euros', 35, 'EUR');
  const user = await open();
  const left = await screen.findByTestId('quick-payment-left');
  // Keeps digits, brackets, the Arabic comma, plain letters and spaces. Currency signs, vowel
  // marks and invisible direction marks would make the comparison brittle.
  const textOf = (element: HTMLElement | null) => element?.textContent?.replace(/[^\d()،ء-ي ]/g, '');
  await waitFor(() => expect(textOf(left)).toBe('المتبقي للمخبر 18، 5 مدفوعة زيادة'));
  const beyond = () => textOf(screen.queryByTestId('quick-payment-beyond'));
  await user.type(amount(), '60');
  // 60 − 18 = 42. The payment is still possible, since the crown alone can take 60.
  await waitFor(() => expect(beyond()).toBe('الدفعة أكثر من المتبقي بـ 42'));
  // More than all work costs: that can't be saved.
  await user.type(amount(), '0');
  // The amount is now 600, and the hint gives way because such a payment can't be saved.
  await waitFor(() => expect(beyond()).toBeUndefined());
});

it('keeps what was entered when it could not be saved, and pays once after that', async () => {
  const user = await open();
  await row('crown');
  await user.type(amount(), '60');
  // Fails the first transaction only. The second save goes through, and with nothing typed again,
  // which shows that the amount was kept.
  const transaction = vi.spyOn(clinic.db, 'transaction').mockImplementationOnce(() => {
    throw new Error('database is locked');
  });
  await user.click(save());
  await screen.findByText(/حدث خطأ أثناء حفظ الدفعة.*database is locked/);
  transaction.mockRestore();
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toEqual([['crown', 60]]);
});

it('divides no amount until the first sync has brought all payments', async () => {
  // Has to be set before the form opens, so that it never sees a completed sync.
  clinic.currentStatus.isFirstSyncCompleted = false;
  const user = await open();
  await screen.findByText('نُحضّر بيانات الأعمال');
  await user.type(amount(), '60');
  // Nothing is known to be owed yet, so the 60 must not be called too much.
  expect(screen.queryByText('زيادة عن المستحقّ')).toBeNull();
  await user.click(save());
  await screen.findByText(/يمكن الحفظ حين تكتمل/);
  expect(await paid()).toEqual([]);
  // Within act, because the change of status makes React render again. The typed 60 is then saved
  // without being entered anew.
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  await row('crown');
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toEqual([['crown', 60]]);
});

it('begins in a currency that is owed, and leads to it from any other', async () => {
  // 180 USD paid for work worth 150 leave nothing to pay in USD, so the form opens with the euros
  // despite its default currency.
  for (const id of ['crown', 'bridge']) await payByAnotherDevice(id, 90);
  const user = await open();
  await row('euros');
  // Removes the first form, since otherwise the second would be found next to it.
  cleanup();
  // A preselection sets USD, where nothing is left to pay. The button then leads to the works in
  // other currencies.
  await open({ preselect: { id: 'crown', currency: 'USD' } });
  await user.click(await screen.findByText('إظهار الأعمال بكل العملات'));
  await row('euros');
});

/**
 * Set by each render of Account, so that a test can open the layer from outside React.
 */
let openAgain: () => void;
/**
 * Keeps the layer mounted while it is closed. What it remembers therefore lasts until it opens
 * again, as on a real page.
 */
function Account() {
  const [isOpen, setIsOpen] = useState(true);
  openAgain = () => setIsOpen(true);
  const props = { labId: 'lab', organizationId: 'clinic', defaultCurrency: 'USD' };
  return <LabPaymentLayer {...props} isOpen={isOpen} onClose={() => setIsOpen(false)} />;
}

it('begins in the currency that is still owed after the last payment, until another is chosen', async () => {
  const user = await clinic.show(<Account />);
  await row('crown');
  // 150 pays both works in USD, which makes two transactions and leaves only the euros.
  await user.type(amount(), '150');
  await user.click(save());
  await waitFor(() => expect(screen.queryByTestId('lab-payment')).toBeNull());
  expect(await paid()).toHaveLength(2);
  act(() => openAgain());
  const currency = () => screen.getByTestId('quick-payment-amount-currency');
  await waitFor(() => expect(currency().dataset.currency).toBe('EUR'));

  await user.click(currency());
  await user.click(await screen.findByRole('option', { name: /دولار/ }));
  // 20 EUR are still owed after this, so the sync gives the form a reason to go back to EUR. The
  // user's choice of USD has to win.
  await payByAnotherDevice('euros', 10, 'EUR');
  await clinic.sync();
  expect(currency().dataset.currency).toBe('USD');
});

// Nothing is owed in the default currency here, and both kinds of pounds are candidates. The older
// work is in old pounds, so age alone would pick the wrong one.
it('begins in new Syrian pounds where old ones are owed, too', async () => {
  const work = { lab_id: 'lab', treatment_id: 'treatment' };
  await clinic.db.deleteFrom('lab_work_items').execute();
  await clinic.insert(
    'lab_work_items',
    { ...work, id: 'old', name: 'جسر', amount: 90_000, currency: 'SYP', created_at: '2025-01-01' },
    { ...work, id: 'new', name: 'تاج', amount: 500, currency: 'SYP_adjusted2026', created_at: '2026-01-02' },
  );
  await open();
  await row('new');
  // Checked only after the new work has appeared, as before that the list might just not be
  // loaded.
  expect(screen.queryByTestId('payable-old')).toBeNull();
});

it('pays only for treatments whose money the member may record', async () => {
  // Refused before the form opens. The work is still listed, with the reason why it can't be paid.
  clinic.refused.add('non_own_transactions.add');
  const user = await open();
  expect((await row('crown')).textContent).toContain('لا تملك صلاحية تسجيل نفقات على معالجات طبيب آخر');
  await user.type(amount(), '60');
  await user.click(save());
  // Works that may not be paid count as nothing to divide among, so even the crown's exact 60 is
  // too much.
  await screen.findByText(TOO_MUCH);
  expect(await paid()).toEqual([]);
});
