/*
 * Renders the list of transactions against a test clinic with a real query interface and checks
 * what a user would read and click. Rows passed to `show` are what the list was given; rows
 * written with `insert` are what the database has. Several tests make the two differ on purpose,
 * to prove that deleting a payment or naming a transfer goes by the stored rows. Rights are taken
 * away through `clinic.refused`. Texts are matched in Arabic, mostly by patterns that also fix the
 * order of the parts.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { CREDIT_SPENT_DELETE_ERROR } from '#/records/payments/payment/deleteTransaction';
import { moneyRow } from '#test/moneyRow';
import { openTestClinic } from '#test/openTestClinic';
import type { TransactionListRow } from '../list/TransactionListRow';
import { TransactionListContent } from './TransactionListContent';

// Vitest lifts this call above the imports, so the component gets the test's list although the
// line stands below them.
vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * The casts let one helper fill tables of different shapes with partial rows; a misspelt table or
 * column therefore shows up when the test runs and not in the type check.
 */
const insert = (table: string, ...rows: object[]) =>
  clinic.db
    .insertInto(table as 'transactions')
    .values(rows as never)
    .execute();
// Vitest runs a function returned from `beforeEach` as clean-up after the test, so each test has a
// clinic to itself.
beforeEach(async () => {
  clinic = await openTestClinic();
  return clinic.close;
});

/**
 * Shared by the tests; the one that checks it looks at the arguments and not at the number of
 * calls.
 */
const onEdit = vi.fn();
/**
 * Returns the simulated user. With `isByDay`, dates are in the headings and not in the rows'
 * texts.
 */
const show = (...rows: TransactionListRow[]) =>
  clinic.show(<TransactionListContent rows={rows} isByDay canEdit={() => true} onEdit={onEdit} placeKey="" />);
/**
 * En spaces and the invisible marks that isolate the direction of text become plain spaces, so
 * that the patterns can be written without them.
 */
const textOf = (testID: string) => screen.getByTestId(testID).textContent?.replace(/[\u2002\u2066-\u2069]/g, ' ');

/**
 * The index counts menus from the top of the list, where the head of a payment comes before its
 * items. The pattern wants a name after the colon, so a menu without one isn't found.
 */
const openMenu = async (user: Awaited<ReturnType<typeof show>>, index: number) =>
  user.click((await screen.findAllByRole('button', { name: /^خيارات: ./ }))[index] as HTMLElement);

const samer = { patient_profile_id: 'samer', patient_first_name: 'سامر', patient_last_name: 'الحلبي' };
const crown = { treatment_id: 'crown', treatment_type_name: 'تاج' };

// The total of 150 is the 100 that `moneyRow` gives the crown by default plus the 50 of the
// deposit. Editing an item must hand over that item's row, not the payment.
it('shows a payment of several things as one, and each of them below it', async () => {
  const payment = {
    ...samer,
    payment_group_id: 'payment',
    group_kind: 'patient_payment',
    group_notes: 'دفعها والده',
  } as const;
  const user = await show(
    moneyRow({ id: 'for-crown', ...payment, ...crown, tooth_ids_array: ['Tooth11'] }),
    moneyRow({ id: 'as-credit', ...payment, kind: 'paid_by_patient_as_credit', amount: 50 }),
  );
  expect(textOf('payment-payment-head')).toMatch(/سامر الحلبي.*بندان.*دفعها والده.*150/);
  expect(textOf('transaction-as-credit')).toMatch(/إيداع رصيد.*50/);
  // The patient's name is only in the payment's own row.
  expect(textOf('transaction-for-crown')).toMatch(/^تاج.*100/);
  // Searching within the item avoids the menu of the payment's head.
  await user.click(within(screen.getByTestId('transaction-for-crown')).getByRole('button'));
  await user.click(await screen.findByText('تعديل'));
  expect(onEdit).toHaveBeenCalledWith(expect.objectContaining({ id: 'for-crown' }));
});

// In the first case the items differ by tooth, in the second by patient. A screen reader would
// otherwise announce the same button twice.
it.each([
  [{ ...samer, ...crown }, { tooth_ids_array: ['Tooth11'] }, { tooth_ids_array: ['Tooth12'] }],
  [
    { kind: 'paid_by_organization_as_expense', lab_payee_name: 'مخبر النور', lab_work_item_name: 'تاج' },
    samer,
    { patient_profile_id: 'huda', patient_first_name: 'هدى' },
  ],
] as const)('gives the menus of like items in a payment names of their own (%#)', async (common, one, other) => {
  const item = { ...common, payment_group_id: 'payment' };
  await show(moneyRow({ id: 'one', ...item, ...one }), moneyRow({ id: 'other', ...item, ...other }));
  // The head's menu is named after the patient or the lab, so this pattern finds those of the
  // items. A set of size 2 proves that the labels differ.
  const menus = await screen.findAllByRole('button', { name: /^خيارات: تاج، ./ });
  expect(new Set(menus.map((menu) => menu.getAttribute('aria-label')))).toHaveProperty('size', 2);
});

// One of 24 items is listed, so the row must say "1 of 24", keep the payment's note and have no
// head.
it('shows a payment of which the list has one item as a single row, and says of how many', async () => {
  const payment = { payment_group_id: 'payout', group_notes: 'مستحقّات الشهر', group_row_count: 24 };
  const payout = {
    kind: 'paid_by_organization_to_organization_member',
    organization_member_first_name: 'هدى',
  } as const;
  await show(moneyRow({ id: 'for-crown', ...payment, ...payout, ...crown }));
  expect(textOf('transaction-for-crown')).toMatch(/هدى.*تاج.*بند واحد من 24.*مستحقّات الشهر.*100/);
  expect(screen.queryByTestId('payment-payout')).toBeNull();
});

// The patient is archived in all five rows, but the badge belongs where the patient is the row's
// main name. Where a lab is named first, the patient is in the details, and "(مؤرشف)" in the text
// says the same.
it('names the patient of a payment to a lab, and marks only patients as archived', async () => {
  const archived = { ...samer, patient_archived_at: '2026-01-01' };
  const forLab = { kind: 'paid_by_organization_as_expense', lab_payee_name: 'مخبر النور' } as const;
  const payment = { ...forLab, payment_group_id: 'payment', group_kind: 'lab_payment' } as const;
  const user = await show(
    moneyRow({ id: 'crown', ...archived, ...payment, lab_work_item_name: 'تاج' }),
    moneyRow({ id: 'bridge', ...archived, ...payment, lab_work_item_name: 'جسر' }),
    moneyRow({ id: 'single', ...archived, ...forLab, lab_work_item_name: 'طقم' }),
    moneyRow({ id: 'paid', ...archived, ...crown }),
    moneyRow({ id: 'payout', ...archived, ...crown, kind: 'paid_by_organization_to_organization_member' }),
  );
  expect(textOf('payment-payment-head')).toMatch(/مخبر النور.*سامر الحلبي \(مؤرشف\).*بندان/);
  expect(textOf('transaction-single')).toMatch(/مخبر النور.*طقم.*سامر الحلبي \(مؤرشف\)/);
  expect(textOf('transaction-paid')).toMatch(/سامر الحلبيمؤرشف/);
  // Just the row "paid" has the patient as its main name. The payout goes to a member, so a badge
  // there would mark the wrong person.
  expect(screen.getAllByTestId('archived-patient-badge')).toHaveLength(1);
  // Transactions of archived patients can still be deleted.
  expect(await screen.findAllByRole('button', { name: /^خيارات: ./ })).toHaveLength(6);
  // Menu 3 is that of "single": the head of the payment has 0 and its two items 1 and 2.
  await openMenu(user, 3);
  // Waiting for the delete entry proves that the menu is open; otherwise the check that there is
  // no edit entry would pass too early.
  await screen.findByText('حذف');
  expect(screen.queryByText('تعديل')).toBeNull();
});

// Two patients share a name and differ by number. In "of-two" the items belong to different
// patients, so they carry the numbers; in "of-one" both belong to the same one, so the head does.
it('tells patients of one name apart in every row, and in the names of menus', async () => {
  const namesake = { ...samer, patient_number: '1143' };
  const forLab = { kind: 'paid_by_organization_as_expense', lab_payee_name: 'مخبر النور' } as const;
  const ofTwo = { payment_group_id: 'of-two', patient_number: '1143' };
  const ofOne = { ...namesake, payment_group_id: 'of-one' };
  await show(
    moneyRow({ id: 'single', ...namesake }),
    moneyRow({ id: 'lab', ...namesake, ...forLab }),
    moneyRow({ id: 'first', ...samer, ...ofTwo }),
    moneyRow({ id: 'second', ...samer, ...ofTwo, patient_profile_id: 'other', patient_number: '1044' }),
    moneyRow({ id: 'crown', ...ofOne, ...crown }),
    moneyRow({ id: 'deposit', ...ofOne, kind: 'paid_by_patient_as_credit' }),
  );
  const rows = ['transaction-single', 'transaction-lab', 'transaction-second', 'payment-of-one-head'];
  // Takes the digits right after the name; a row without a number gives undefined and fails the
  // comparison.
  const numbers = rows.map((row) => /سامر الحلبي *(\d+)/.exec(textOf(row) ?? '')?.[1]);
  expect(numbers).toEqual(['1143', '1143', '1044', '1143']);
  // Labels don't pass through `textOf`, so the mark that isolates the number is still there and
  // has to be in the pattern.
  expect(await screen.findAllByRole('button', { name: /^خيارات: سامر الحلبي \u20681/ })).toHaveLength(4);
});

// The archived patient's row comes first, so a check of the first row alone would wrongly withhold
// the edit entry.
it('offers a payment’s date and note while one of its patients is not archived, whichever comes first', async () => {
  const payment = {
    payment_group_id: 'payment',
    group_kind: 'lab_payment',
    kind: 'paid_by_organization_as_expense',
  } as const;
  const user = await show(
    moneyRow({ id: 'archived', ...payment, ...samer, patient_archived_at: '2026-01-01' }),
    moneyRow({ id: 'other', ...payment, patient_profile_id: 'huda', patient_first_name: 'هدى' }),
  );
  await openMenu(user, 0);
  await screen.findByText('تعديل');
});

// In the first case one of two items is listed, so the total would be too low. In the second the
// payment is complete. In the third the list ends with another transaction, so loading more at
// once isn't called for.
it.each([
  { name: 'half of it', rows: 2, after: [], pages: 1 },
  { name: 'all of it', rows: 1, after: [], pages: 0 },
  { name: 'half, and another', rows: 2, after: [moneyRow({ id: 'next' })], pages: 0 },
])('loads the next page at once if the list ends within a payment: $name', async ({ rows, after, pages }) => {
  const onEndReached = vi.fn();
  const payment = moneyRow({ id: 'first', payment_group_id: 'payment', group_row_count: rows });
  const list = { rows: [payment, ...after], isByDay: true, canEdit: () => true, onEdit, placeKey: '', onEndReached };
  await clinic.show(<TransactionListContent {...list} />);
  // The call happens in an effect, so the row has to be on screen before the calls are counted.
  await screen.findByTestId('transaction-first');
  expect(onEndReached).toHaveBeenCalledTimes(pages);
});

// The row has the treatment's id but no name. The lookahead rejects "معالجة بدون اسم", which would
// claim that the treatment is unnamed, when its name just isn't known here.
it('claims nothing of a treatment that the viewer may not see', async () => {
  await show(moneyRow({ id: 'payment', ...samer, treatment_id: 'not on this device' }));
  expect(textOf('transaction-payment')).toMatch(/سامر الحلبي.*معالجة(?! بدون اسم).*100/);
});

// The list gets the incoming side alone; the outgoing one, with the bank's name and the 100
// dollars, can only come from the database.
it('names both wallets of a transfer of which the list has one side', async () => {
  const transfer = { transfer_group_id: 'transfer', payment_group_id: 'transfer' };
  await insert('wallets', { id: 'bank', organization_id: 'clinic', name: 'البنك', currency: 'USD' });
  await insert(
    'transactions',
    { id: 'out', ...transfer, kind: 'transferred_out_of_wallet', wallet_id: 'bank', currency: 'USD', amount: 100 },
    { id: 'in', ...transfer, kind: 'transferred_into_wallet', currency: 'EUR', amount: 90 },
  );
  await show(moneyRow({ id: 'in', ...transfer, kind: 'transferred_into_wallet', currency: 'EUR', amount: 90 }));
  // The other side is read after the first render, hence the wait.
  await waitFor(() => expect(textOf('transfer-transfer')).toMatch(/البنك.*100.*90/));
});

// The anchor at the start demands the kind of transaction first, so the note can't stand in for
// it.
it('names a wallet’s correction as such, besides its note', async () => {
  await show(moneyRow({ id: 'counted', kind: 'deducted_from_organization_capital', notes: 'نقص في الدرج' }));
  expect(textOf('transaction-counted')).toMatch(/^تصحيح المحفظة.*نقص في الدرج/);
});

// Rights to other members' transactions are refused. The expense falls under rights of its own, as
// the refusal of `non_own_org_expenses.delete` further down shows, and keeps its menu.
it('has no menu for a row that the member may not change', async () => {
  clinic.refused.add('non_own_transactions.write').add('non_own_transactions.delete');
  await show(
    moneyRow({ id: 'payment', ...samer, ...crown }),
    moneyRow({ id: 'rent', kind: 'paid_by_organization_as_expense', notes: 'إيجار' }),
  );
  // Of two rows, only the one that may be changed has a menu.
  expect(screen.getAllByRole('button', { name: /^خيارات: ./ })).toHaveLength(1);
});

/** The rows of one payout to a doctor, for `count` treatments. */
const payday = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    id: `share${index}`,
    organization_id: 'clinic',
    kind: 'paid_by_organization_to_organization_member' as const,
    payee_organization_association_id: 'huda',
    payment_group_id: 'payday',
    amount: 10,
    currency: 'USD',
    paid_at: '2026-05-02T10:00:00.000Z',
  }));
/**
 * Adds what the list has besides the table's own columns. The count stays 27 however many rows are
 * passed, so a list of 8 is shown as part of a larger payment.
 */
const asListed = (row: object & { id: string }) =>
  moneyRow({ ...row, organization_member_first_name: 'هدى', group_kind: 'member_payout', group_row_count: 27 });

// The database has 27 items, the list 8. Deleting must go by the payment's id and not by the
// listed rows, and must leave "other" alone.
it('deletes all items of a payment at once, also those that the list does not show', async () => {
  await insert('user_organization_associations', { id: 'huda', user_id: 'huda', organization_id: 'clinic' });
  await insert('user_profiles', { id: 'huda', user_id: 'huda', first_name: 'هدى', last_name: 'منصور' });
  await insert('payment_groups', { id: 'payday', kind: 'member_payout', organization_id: 'clinic' });
  await insert('transactions', ...payday(27), { id: 'other', amount: 5, currency: 'USD' });
  const user = await show(...payday(8).map(asListed));
  // Eight items are more than the five shown without folding, so the first isn't rendered until
  // the button is pressed.
  expect(screen.queryByTestId('transaction-share0')).toBeNull();
  await user.click(screen.getByRole('button', { name: '8 بنود من 27', expanded: false }));
  await screen.findByTestId('transaction-share7');

  await openMenu(user, 0);
  await user.click(await screen.findByText('حذف'));
  // The question names the full payment: 27 items of 10 dollars are 270, not the 80 of the listed
  // rows.
  await screen.findByText(/إلى هدى منصور.*270 دولار \(27 بندًا\)/);
  await user.click(screen.getByRole('button', { name: 'حذف الدفعة' }));
  const left = () => clinic.db.selectFrom('transactions').select('id').execute();
  await waitFor(async () => expect(await left()).toEqual([{ id: 'other' }]));
  // The record of the payment itself goes along with its items.
  expect(await clinic.db.selectFrom('payment_groups').selectAll().execute()).toEqual([]);
});

// The two listed payouts may be deleted, so the menu offers it. The stored payment has an expense
// too, for which the right is refused, and that must stop the whole deletion: all three rows
// remain.
it('deletes no item of a payment if the member may delete only some', async () => {
  const expense = { id: 'expense', kind: 'paid_by_organization_as_expense', payment_group_id: 'payday' };
  await insert('transactions', ...payday(2), { ...expense, currency: 'USD', amount: 5 });
  clinic.refused.add('non_own_org_expenses.delete');
  const user = await show(...payday(2).map(asListed));
  await openMenu(user, 0);
  await user.click(await screen.findByText('حذف'));
  await screen.findByText(/لا يمكنك حذف هذه الدفعة كاملةً/);
  await user.click(screen.getByRole('button', { name: 'حسنًا' }));
  expect(await clinic.db.selectFrom('transactions').selectAll().execute()).toHaveLength(3);
});

it('says that nothing was deleted if the items of a payment can’t be read', async () => {
  const user = await show(...payday(2).map(asListed));
  // Makes the read of the payment's items fail, while the list, which got its rows as props, still
  // shows its menu.
  await clinic.powersync.execute('DROP VIEW transactions');
  await openMenu(user, 0);
  await user.click(await screen.findByText('حذف'));
  await screen.findByRole('heading', { name: 'لم يُحذف شيء' });
  await user.click(screen.getByRole('button', { name: 'حسنًا' }));
});

// The same rows are rendered twice, once as the ledger and once as search results. Their different
// `placeKey` keeps what is unfolded in one from opening in the other.
it('collapses unpaid rows above the clinic’s transactions, but not in search results', async () => {
  const rows = [moneyRow({ id: 'due', notes: 'إيجار', paid_at: null }), moneyRow({ id: 'paid' })];
  const list = { rows, isByDay: true, canEdit: () => true, onEdit };
  const user = await clinic.show(
    <>
      <TransactionListContent {...list} placeKey="ledger" />
      <TransactionListContent {...list} placeKey="searched" searchTerm="إيجار" />
    </>,
  );
  expect(await screen.findAllByTestId('transaction-paid')).toHaveLength(2);
  // This one is from the search results; in the ledger the row is behind its heading until that is
  // pressed.
  expect(screen.getAllByTestId('transaction-due')).toHaveLength(1);
  await user.click(screen.getByRole('button', { name: /لم تُدفع بعد.*1/, expanded: false }));
  expect(screen.getAllByTestId('transaction-due')).toHaveLength(2);
});

// The deposit of 100 has been applied in full to the crown. Deleting it would leave that use
// without credit behind it, so the reason must be shown and both rows must stay.
it('says why credit that was used can’t be deleted', async () => {
  const paid = { patient_profile_id: 'samer', currency: 'USD', amount: 100, paid_at: '2026-05-02T10:00:00.000Z' };
  await insert('patient_profiles', { id: 'samer', organization_id: 'clinic' });
  await insert('treatments', { id: 'crown', patient_profile_id: 'samer', amount: 100, currency: 'USD' });
  await insert(
    'transactions',
    { id: 'deposit', ...paid, kind: 'paid_by_patient_as_credit' },
    { id: 'use', ...paid, kind: 'patient_credit_applied_to_treatment', treatment_id: 'crown' },
  );
  const user = await show(moneyRow({ id: 'deposit', ...samer, kind: 'paid_by_patient_as_credit' }));
  await user.click(screen.getByRole('button', { name: /^خيارات: ./ }));
  await user.click(await screen.findByText('حذف'));
  await user.click(await screen.findByRole('button', { name: 'حذف الدفعة' }));
  expect(await screen.findByText(CREDIT_SPENT_DELETE_ERROR)).toBeTruthy();
  expect(await clinic.db.selectFrom('transactions').selectAll().execute()).toHaveLength(2);
});
