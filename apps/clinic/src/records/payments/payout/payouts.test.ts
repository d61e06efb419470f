/*
 * Tests recording, correcting and refusing payouts, and which treatments are offered for one,
 * against a newly opened database for each test. The setup gives one member two treatments in
 * different currencies, and wallets in dollars and euros. `given` inserts a payout directly,
 * `submit` sends values through `submitMemberTransaction`, and `stored` reads the row back for
 * comparison. The last test runs the query of the treatment picker instead.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { PAYMENT_CURRENCY_LOCKED_ERROR } from '#/records/money/paymentGroups';
import { NEGATIVE_AMOUNT_ERROR } from '#/utils/evaluateExpression';
import { openTestDatabase } from '#test/openTestDatabase';
import { storedTransaction } from '#test/storedTransaction';
import { createBuildTransactionsPaidToMemberQuery } from './createBuildTransactionsPaidToMemberQuery';
import { PAYOUT_TREATMENT_GONE_ERROR, type PayoutValues, submitMemberTransaction } from './submitMemberTransaction';

/**
 * The currency of the second treatment. Neither wallet of the setup holds it, so payouts that
 * count in it are expected to end without a wallet.
 */
const POUNDS = 'SYP_adjusted2026';
const NOON = '2026-05-04T12:00:00.000Z';
/**
 * The base row for corrections: 100 USD, already paid, for `crown`. Its creator differs from the
 * one `submit` passes, so a correction that overwrote the creator would be noticed.
 */
const PAYOUT = {
  id: 'payout',
  kind: 'paid_by_organization_to_organization_member',
  payee_organization_association_id: 'lina',
  treatment_id: 'crown',
  amount: 100,
  currency: 'USD',
  paid_at: NOON,
  created_by_member_id: 'rana',
};

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  clinic = await openTestDatabase();
  // Shared by both treatments, so that they differ just in id, currency and price.
  const of = { patient_profile_id: 'samer', assigned_organization_member_id: 'lina' };
  await clinic.insert('patient_profiles', { id: 'samer', organization_id: 'clinic', first_name: 'سامر' });
  await clinic.insert('user_organization_associations', { id: 'lina', organization_id: 'clinic' });
  await clinic.insert('wallets', { id: 'safe', currency: 'USD' }, { id: 'euros', currency: 'EUR' });
  await clinic.insert('treatments', { id: 'crown', ...of, currency: 'USD', amount: 500 });
  await clinic.insert('treatments', { id: 'filling', ...of, currency: POUNDS, amount: 9_000 });
});
afterEach(() => clinic.powersync.close());

const submit = (values: PayoutValues) =>
  submitMemberTransaction(clinic.db, { values, memberId: 'lina', createdByMemberId: 'omar' });
const stored = (id: string) => storedTransaction(clinic.db, id);
/**
 * Stores a payout with `row` laid over the defaults. `entered` is the sum in euros that was handed
 * over for it, kept in a table of its own.
 */
const given = async (row: object, entered?: number) => {
  await clinic.insert('transactions', { ...PAYOUT, ...row });
  const amount = { id: 'entered', transaction_id: 'payout', currency: 'EUR', amount: entered };
  // Compared with undefined, not tested for truth, because one case needs a stored sum of 0.
  if (entered !== undefined) await clinic.insert('transaction_other_currency_amounts', amount);
};

it('records a payout in the currency of its treatment', async () => {
  // The values say USD, but `filling` is priced in the other currency. The treatment wins: 40 is
  // stored unconverted in its currency, and the dollar wallet is dropped.
  const money = { amount: 40, currency: 'USD', treatment_id: 'filling', paid_at: NOON, wallet_key: 'safe' } as const;
  const { transactionId } = await submit(money);
  expect(await stored(transactionId)).toMatchObject({
    kind: PAYOUT.kind,
    organization_id: 'clinic',
    payee_organization_association_id: 'lina',
    created_by_member_id: 'omar',
    amount: 40,
    currency: POUNDS,
    // No wallet holds money of another currency.
    wallet_id: null,
    patient_profile_id: null,
    payment_group_id: null,
  });
});

type Row = Partial<StoredRow<'transactions'>>;
/**
 * Marks a payout as handed over in euros. With 50 entered for an amount of 100 USD, one euro
 * counts as 2 USD.
 */
const inEuros: Row = { preferred_display_currency: 'EUR', wallet_id: 'euros' };

// Corrections keep the ratio between the amount and what was handed over. With 50 EUR for 100 USD,
// an amount of 120 gives 50 * 120 / 100 = 60 EUR, and 60 EUR entered gives 120 USD. With 91.37 EUR
// for 100 USD, 50 EUR gives 54.7225, stored as 54.72. Where both stored figures are 0 there is no
// ratio, so the new 70 USD stands alone and the euro wallet and display currency are cleared.
it.each<{ name: string; row?: Row; entered?: number; values: PayoutValues; becomes: object }>([
  {
    name: 'a note, and nothing else',
    row: inEuros,
    entered: 50,
    values: { notes: 'نقدًا' },
    becomes: { ...inEuros, notes: 'نقدًا', amount: 100, entered: [{ currency: 'EUR', amount: 50 }] },
  },
  {
    name: 'the amount, with what was handed over for it',
    row: inEuros,
    entered: 50,
    values: { amount: 120 },
    becomes: { ...inEuros, amount: 120, entered: [{ currency: 'EUR', amount: 60 }] },
  },
  {
    name: 'the amount as it was handed over, with what counts for it',
    row: inEuros,
    entered: 50,
    values: { amount: 60, currency: 'EUR', treatment_id: 'crown' },
    becomes: { ...inEuros, amount: 120, currency: 'USD', entered: [{ currency: 'EUR', amount: 60 }] },
  },
  {
    name: 'the amount as it was handed over, where that is worth no whole cents',
    row: inEuros,
    entered: 91.37,
    values: { amount: 50, currency: 'EUR', treatment_id: 'crown' },
    becomes: { ...inEuros, amount: 54.72, currency: 'USD', entered: [{ currency: 'EUR', amount: 50 }] },
  },
  {
    name: 'an amount that was corrected to nothing before',
    row: { ...inEuros, amount: 0 },
    entered: 0,
    values: { amount: 70, currency: 'USD', treatment_id: 'crown' },
    becomes: { amount: 70, currency: 'USD', preferred_display_currency: null, wallet_id: null },
  },
  {
    name: 'a note that is emptied',
    row: { notes: 'سلفة' },
    values: { notes: '' },
    becomes: { notes: null, wallet_id: null },
  },
  {
    name: 'the note of one whose treatment was priced in another currency since',
    row: { treatment_id: 'filling' },
    values: { notes: 'سلفة', amount: 90, currency: 'USD', treatment_id: 'filling' },
    becomes: { amount: 90, currency: 'USD' },
  },
  {
    name: 'the treatment, in whose currency it counts then',
    row: { wallet_id: 'safe' },
    values: { amount: 9_000, currency: POUNDS, treatment_id: 'filling' },
    becomes: { treatment_id: 'filling', amount: 9_000, currency: POUNDS, wallet_id: null },
  },
])('corrects $name', async ({ row = {}, entered, values, becomes }) => {
  // The row has to exist first, because passing its id makes `submit` correct it instead of adding
  // another.
  await given(row, entered);
  await submit({ ...values, id: 'payout' });
  // Checked in every case, since the payee and the creator must survive any correction, although
  // `submit` passes a different creator.
  const { payee_organization_association_id, created_by_member_id } = PAYOUT;
  expect(await stored('payout')).toMatchObject({ payee_organization_association_id, created_by_member_id, ...becomes });
});

// Each refusal has to leave the database as it was, which the last expectation checks for the
// payout.
it('refuses wrong currencies, negative amounts, rows that are no payouts, and missing treatments', async () => {
  // The two payouts share a payment group, so neither may change its currency alone.
  await given({ payment_group_id: 'month' });
  await clinic.insert('transactions', { ...PAYOUT, id: 'other', payment_group_id: 'month' });
  await clinic.insert('transactions', { id: 'rent', kind: 'paid_by_organization_as_expense', amount: 70 });
  // Moving to `filling` would turn this payout from USD into the other currency while the rest of
  // its group stays in USD.
  const moved = { id: 'payout', amount: 5, currency: POUNDS, treatment_id: 'filling' } as const;
  await expect(submit(moved)).rejects.toThrow(PAYMENT_CURRENCY_LOCKED_ERROR);
  await expect(submit({ id: 'payout', amount: -1 })).rejects.toThrow(NEGATIVE_AMOUNT_ERROR);
  // `toThrow` with a string looks for a part of the message, so the rest of it may change freely.
  await expect(submit({ id: 'rent', amount: 1 })).rejects.toThrow('another kind (id=rent');
  await expect(submit({ amount: 1, treatment_id: 'gone' })).rejects.toThrow(PAYOUT_TREATMENT_GONE_ERROR);
  expect(await stored('payout')).toMatchObject({ amount: 100, treatment_id: 'crown' });
});

it('offers the treatments for which something is owed, and the one that was paid', async () => {
  const treatment = { patient_profile_id: 'samer', assigned_organization_member_id: 'lina', currency: 'USD' };
  // Together with `crown`, these cover a share that is paid, one that is partly paid, one for
  // which the patient has paid nothing, and one that now belongs to a colleague.
  const names = ['settled', 'owed', 'unpaid', 'handed-over'];
  for (const id of names) {
    const doctor = id === 'handed-over' ? { assigned_organization_member_id: 'omar' } : {};
    await clinic.insert('treatments', { id, ...treatment, amount: 100, ...doctor });
    const paid = { kind: 'paid_by_patient_to_organization', treatment_id: id, currency: 'USD', amount: 100 };
    if (id !== 'unpaid') await clinic.insert('transactions', { id: `for-${id}`, ...paid, paid_at: NOON });
  }
  // Leaves 100 - 99.99 = 0.01, which the query still counts as settled, so this treatment must not
  // be offered.
  await clinic.insert('transactions', { ...PAYOUT, id: 'all', treatment_id: 'settled', amount: 99.99 });
  // Leaves 100 - 60 = 40, the remaining amount expected below.
  await clinic.insert('transactions', { ...PAYOUT, id: 'half', treatment_id: 'owed', amount: 60 });

  const offered = async (kept: string | null, typed?: string) => {
    const build = createBuildTransactionsPaidToMemberQuery('lina', 'USD', kept);
    const rows = await build(clinic.db, 'sqlite3', dbHelpers, typed).limit(10).offset(0).execute();
    return rows.map(({ id, remaining_amount }) => [id, remaining_amount]);
  };
  // `filling` is missing because of its currency and `settled` because nothing worth paying is
  // left. `handed-over` appears just because its id is passed as the kept one.
  expect(await offered('handed-over', 'سامر')).toEqual([
    ['crown', 500],
    ['handed-over', 100],
    ['owed', 40],
    ['unpaid', 100],
  ]);
  // The text matches neither the patient nor a treatment, so the list is empty although shares are
  // still owed.
  expect(await offered(null, 'كريم')).toEqual([]);
});
