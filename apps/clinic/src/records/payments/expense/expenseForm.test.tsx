/*
 * Renders the expense form over a fresh test database, works it as a user would, and then reads
 * the `transactions` table to see what saving wrote. `show` opens the form for a new expense,
 * while `edit` stores a row first and opens the form on it. A saved form is recognised by its call
 * to `onClose`, a refused one by the error on screen. Much of it concerns currency: the treatment
 * is in EUR, while an expense starts in USD.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { storedTransaction } from '#test/storedTransaction';
import { ExpenseLayer, TREATMENT_CURRENCY_ERROR } from './ExpenseLayer';
import type { ExpenseRow } from './expenseRecord';

/**
 * Noon UTC falls on the same calendar day from UTC-12 to UTC+11, so comparing days hardly depends
 * on the machine's time zone.
 */
const MAY = '2026-05-04T12:00:00.000Z';
const JUNE = '2026-06-04T12:00:00.000Z';
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
type User = Awaited<ReturnType<typeof clinic.show>>;
/**
 * Shared by the tests, so its calls are cleared before each one; otherwise an earlier save would
 * satisfy a later wait.
 */
const onClose = vi.fn();

beforeEach(async () => {
  onClose.mockClear();
  clinic = await openTestClinic();
  const of = { organization_id: 'clinic' };
  // The list of currencies is stored as JSON text. Its order matters to the test that moves
  // through the currency picker with the arrow keys.
  await clinic.insert('organization_preferences', {
    ...of,
    id: 'prefs',
    enabled_currencies: JSON.stringify(['USD', 'EUR']),
  });
  await addMember(clinic.db, { id: 'sami' });
  await clinic.insert('patient_profiles', { ...of, id: 'rana', first_name: 'رنا' });
  await clinic.insert('treatment_types', { id: 'implant', name: 'زرعة' });
  // Priced in EUR on purpose: a currency taken from the treatment can then be told from the USD
  // that a new expense starts with.
  await clinic.insert('treatments', {
    id: 'work',
    patient_profile_id: 'rana',
    treatment_type_id: 'implant',
    currency: 'EUR',
    assigned_organization_member_id: 'sami',
  });
});
afterEach(() => clinic.close());

/**
 * Signs in as `sami`, the member added above, whose id is expected in `created_by_member_id` of a
 * new expense.
 */
const show = (props: Partial<React.ComponentProps<typeof ExpenseLayer>>) =>
  clinic.show(
    <UserProvider value={{ userId: 'sami' } as UserContextValue}>
      <ExpenseLayer isOpen onClose={onClose} {...props} />
    </UserProvider>,
  );
/**
 * Inserts the row before rendering and reads it back, so the form opens on complete stored
 * columns. It takes the first transaction, so a test should store no other. Entered amounts are
 * tied to the id `lab`, so a row that has them must use that id, and the fixed id `entered` leaves
 * room for one amount.
 */
const edit = async (row: object, entered: ExpenseRow['other_currency_amounts'] = []) => {
  await clinic.insert('transactions', { kind: 'paid_by_organization_as_expense', currency: 'USD', ...row });
  for (const amount of entered) {
    await clinic.insert('transaction_other_currency_amounts', { id: 'entered', transaction_id: 'lab', ...amount });
  }
  return show({ expense: { ...(await transactions())[0], other_currency_amounts: entered } as ExpenseRow });
};
const transactions = () => clinic.db.selectFrom('transactions').selectAll().execute();
const field = (name: string) => screen.getByTestId(`expense-${name}`);
const type = async (user: User, name: string, text: string) => {
  await user.clear(field(name));
  await user.type(field(name), text);
};
const chooseTreatment = async (user: User) => {
  await user.click(field('treatment'));
  const search = await screen.findByTestId('expense-treatment-search');
  // Enter takes the highlighted option, so the key must wait until the loaded list has one.
  await waitFor(() => expect(search.getAttribute('aria-activedescendant')).toBeTruthy());
  await user.keyboard('{Enter}');
  // Waits until the picker has left the page, so that later typing goes to the form.
  await waitFor(() => expect(search.isConnected).toBe(false));
};
/**
 * Returns before anything is stored. Each test must wait for `onClose` or an error before it looks
 * at the database.
 */
const save = () => fireEvent.click(screen.getByTestId('form-save'));

it('records what was spent on a treatment in its currency, in a category made on the way', async () => {
  const user = await show({});
  await user.click(field('category'));
  await user.type(await screen.findByTestId('expense-category-search'), 'مواد{Enter}');
  expect(await screen.findByTestId('expense-category-name')).toHaveProperty('value', 'مواد');
  await user.click(screen.getByTestId('save-expense-category'));
  await waitFor(() => expect(field('category').textContent).toContain('مواد'));

  await chooseTreatment(user);
  expect(field('treatment').textContent).toContain('زرعة · رنا');
  // The currency follows the treatment only after a moment, so it has to arrive before an amount
  // is typed.
  await waitFor(() => expect(field('amount-currency').dataset.currency).toBe('EUR'));
  // Amounts may be typed as sums: 20-50 gives -30 and is refused, while 20+50 gives the 70 that is
  // stored.
  await type(user, 'amount', '20-50');
  save();
  await screen.findByText('يجب إدخال مبلغ أكبر من صفر');
  await type(user, 'amount', '20+50');
  save();
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  const [category] = await clinic.db.selectFrom('expense_categories').selectAll().execute();
  expect(await transactions()).toMatchObject([
    {
      kind: 'paid_by_organization_as_expense',
      amount: 70,
      currency: 'EUR',
      treatment_id: 'work',
      expense_category_id: category?.id,
      created_by_member_id: 'sami',
    },
  ]);
});

// The amount is typed before the treatment is chosen, so 7000 was meant in USD. Choosing the EUR
// treatment must leave the currency alone, and saving must be refused, for a new expense as for a
// stored one.
it.each([
  ['new', () => show({})],
  ['stored', () => edit({ id: 'rent', amount: 300, paid_at: MAY })],
])('never turns 7,000 of one currency into 7,000 of another: %s', async (_, open) => {
  const user = await open();
  await type(user, 'amount', '7000');
  await chooseTreatment(user);
  save();
  await screen.findByText(TREATMENT_CURRENCY_ERROR);
  expect(field('amount-currency').dataset.currency).toBe('USD');
});

it('takes no other currency than the treatment’s, and keeps all that was typed when it is refused', async () => {
  const user = await show({ patientId: 'rana', treatmentId: 'work' });
  await type(user, 'amount', '30');
  const choose = async (key: string) => {
    await user.click(field('amount-currency'));
    await user.keyboard(`{${key}}{Enter}`);
  };
  // One step up from EUR is USD, which the treatment refuses; the step down below returns to EUR,
  // so that the next save fails for another reason.
  await choose('ArrowUp');
  save();
  await screen.findByText(TREATMENT_CURRENCY_ERROR);
  await choose('ArrowDown');
  // Deletes the treatment behind the open form. The error expected next is the one that
  // `submitPatientExpenseTransaction` throws when it finds no such row.
  await clinic.db.deleteFrom('treatments').execute();
  save();
  await screen.findByText('المعالجة المحددة غير موجودة');
  expect(field('amount')).toHaveProperty('value', '30');
  expect(onClose).not.toHaveBeenCalled();
  expect(await transactions()).toEqual([]);
});

it('moves the day on which something is due, and records no payment', async () => {
  const user = await edit({ id: 'rent', amount: 300, due_at: MAY });
  expect(field('paid-at')).toHaveProperty('value', '');
  // Read with the day first: 4/6/2026 is 4 June. Only the first ten characters are compared below,
  // since the time of day is not what is tested.
  await type(user, 'due-at', '4/6/2026');
  save();
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  const [rent] = await transactions();
  expect(rent).toMatchObject({ paid_at: null, amount: 300 });
  expect(rent?.due_at?.slice(0, 10)).toBe(JUNE.slice(0, 10));
});

// The lab was paid in USD although its treatment is in EUR. A correction of the notes must not
// pull the payment into the treatment's currency, so both fields are locked.
it('keeps treatment and currency of a payment to a lab', async () => {
  const crown = { treatment_id: 'work', lab_work_item_id: 'crown' };
  const user = await edit({ id: 'lab', amount: 100, paid_at: MAY, ...crown });
  await type(user, 'notes', 'مع التغليف');
  for (const name of ['treatment', 'amount-currency']) expect(field(name)).toHaveProperty('ariaDisabled', 'true');
  save();
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await transactions()).toMatchObject([{ notes: 'مع التغليف', amount: 100, currency: 'USD', ...crown }]);
});

// 100 EUR were handed over for 110 USD, a rate of 1.1. Correcting the EUR amount to 50 must
// therefore give 50 × 1.1 = 55 USD, with both amounts stored. The comparison is approximate
// because of floating-point arithmetic.
it('corrects what a lab was paid in the currency that was handed over', async () => {
  const row = { id: 'lab', amount: 110, paid_at: MAY, lab_work_item_id: 'crown', preferred_display_currency: 'EUR' };
  const user = await edit(row, [{ currency: 'EUR', amount: 100 }]);
  expect(field('amount')).toHaveProperty('value', '100');
  expect(screen.getByTestId('handed-over-rate').textContent).toMatch(/1\.1/);
  await type(user, 'amount', '50');
  save();
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await storedTransaction(clinic.db, 'lab')).toMatchObject({
    amount: expect.closeTo(55, 6),
    currency: 'USD',
    preferred_display_currency: 'EUR',
    entered: [{ currency: 'EUR', amount: 50 }],
  });
});

// No category with this id is inserted, so the form has nothing to name it by and shows a
// substitute text.
it('shows that the category of an expense was deleted, and still corrects the expense', async () => {
  const user = await edit({ id: 'rent', amount: 300, paid_at: MAY, expense_category_id: 'deleted' });
  await waitFor(() => expect(field('category').textContent).toContain('فئة غير متاحة'));
  await type(user, 'notes', 'عن أيار');
  save();
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await transactions()).toMatchObject([{ notes: 'عن أيار', amount: 300 }]);
});
