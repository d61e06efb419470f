/*
 * Runs `submitQuickPayment` against a test database and compares the stored rows of three tables
 * with what was paid. Each test starts from a new database with two patients, three treatments and
 * two wallets; `pay` fills in the usual options and `stored` reads everything back. The cases go
 * from one row without a group, to a grouped payment in another currency, to credit alone, and end
 * with payments that must leave nothing behind.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import type { PaymentItem } from '../paymentItem';
import { submitQuickPayment } from './submitQuickPayment';

const EURO_BOX = 'e0000000-0000-4000-8000-000000000000';
const DOLLAR_BOX = 'd0000000-0000-4000-8000-000000000000';
const PAID_AT = '2026-05-04T10:00:00.000Z';

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
let powersync: Awaited<ReturnType<typeof openTestDatabase>>['powersync'];
beforeEach(async () => {
  ({ db, powersync } = await openTestDatabase());
  const patient = { organization_id: 'clinic' };
  await db
    .insertInto('patient_profiles')
    .values([
      { ...patient, id: 'huda' },
      { ...patient, id: 'omar' },
    ] as never)
    .execute();
  // The implant belongs to the other patient, so that a payment by huda which includes it must
  // fail.
  await db
    .insertInto('treatments')
    .values([
      { id: 'crown', patient_profile_id: 'huda' },
      { id: 'filling', patient_profile_id: 'huda' },
      { id: 'implant', patient_profile_id: 'omar' },
    ] as never)
    .execute();
  await db
    .insertInto('wallets')
    .values([
      { id: EURO_BOX, currency: 'EUR' },
      { id: DOLLAR_BOX, currency: 'USD' },
    ] as never)
    .execute();
});
afterEach(() => powersync.close());

const CROWN: PaymentItem = { id: 'crown', amount: 30, currency: 'USD' };
/**
 * 100 euros were handed over and pay off 110 dollars of debt, a rate of 1.1. For the check of one
 * payment currency this item counts as EUR, although its `amount` is in USD.
 */
const FILLING_IN_EUROS: PaymentItem = {
  id: 'filling',
  amount: 110,
  currency: 'USD',
  enteredCurrency: 'EUR',
  enteredAmount: 100,
};

type Options = Partial<Parameters<typeof submitQuickPayment>[1]>;
/**
 * `options` is spread last, so a test can override any default. The spaces around the note are
 * deliberate: they show where it is stored as typed and where it is trimmed.
 */
const pay = (treatmentAmountsById: PaymentItem[], options: Options = {}) =>
  submitQuickPayment(db, { treatmentAmountsById, notes: ' نقدًا ', patientId: 'huda', paidAt: PAID_AT, ...options });
/**
 * Reads all three tables whole, so that a test also notices rows that should not be there.
 */
const stored = async () => ({
  rows: await db.selectFrom('transactions').selectAll().execute(),
  groups: await db.selectFrom('payment_groups').selectAll().execute(),
  entered: await db.selectFrom('transaction_other_currency_amounts').selectAll().execute(),
});

it('records one treatment’s payment as one row with the note', async () => {
  const result = await pay([CROWN], { walletKey: DOLLAR_BOX, createdByMemberId: 'samer' });
  expect(result).toEqual({ paymentGroupId: null, rowCount: 1, walletKind: 'custom' });
  const { rows, groups, entered } = await stored();
  expect(rows).toEqual([
    expect.objectContaining({
      kind: 'paid_by_patient_to_organization',
      patient_profile_id: 'huda',
      organization_id: 'clinic',
      treatment_id: 'crown',
      amount: 30,
      currency: 'USD',
      preferred_display_currency: null,
      wallet_id: DOLLAR_BOX,
      paid_at: PAID_AT,
      due_at: null,
      notes: ' نقدًا ',
      payment_group_id: null,
      created_by_member_id: 'samer',
    }),
  ]);
  // A single row needs no group, and a share without an entered currency leaves nothing in the
  // table of other currencies.
  expect([groups, entered]).toEqual([[], []]);
});

it('groups a share paid in euros and a deposit of credit as one payment', async () => {
  const creditDeposit = { amount: 20, currency: 'EUR' };
  const result = await pay([FILLING_IN_EUROS], { creditDeposit, walletKey: EURO_BOX });
  const { rows, groups, entered } = await stored();
  expect(result).toEqual({ paymentGroupId: groups[0]?.id, rowCount: 2, walletKind: 'custom' });
  // With a group, the note is kept once, trimmed, on the group; the rows below have null instead.
  expect(groups).toEqual([expect.objectContaining({ kind: 'patient_payment', notes: 'نقدًا' })]);
  const shared = { payment_group_id: groups[0]?.id, notes: null, wallet_id: EURO_BOX, paid_at: PAID_AT };
  // The query sets no order, so the two rows may come back either way round.
  expect(rows).toEqual(
    expect.arrayContaining([
      expect.objectContaining({
        ...shared,
        treatment_id: 'filling',
        amount: 110,
        currency: 'USD',
        preferred_display_currency: 'EUR',
      }),
      expect.objectContaining({
        ...shared,
        kind: 'paid_by_patient_as_credit',
        treatment_id: null,
        amount: 20,
        currency: 'EUR',
        preferred_display_currency: null,
      }),
    ]),
  );
  // The transaction's id is created while saving, so the row is found by its treatment. Only the
  // share has an entered amount; the deposit is already in euros.
  const paid = rows.find(({ treatment_id }) => treatment_id === 'filling');
  expect(entered).toEqual([expect.objectContaining({ transaction_id: paid?.id, currency: 'EUR', amount: 100 })]);
});

it('records credit alone, now, in the default wallet where the chosen one holds other money', async () => {
  const creditDeposit = { amount: 20, currency: 'USD' };
  // Dollars cannot go into the euro wallet, so `wallet_id` becomes null, which is reported as the
  // default wallet.
  const result = await pay([], { creditDeposit, walletKey: EURO_BOX, paidAt: null });
  expect(result).toEqual({ paymentGroupId: null, rowCount: 1, walletKind: 'default' });
  const [row] = (await stored()).rows;
  expect(row).toMatchObject({ kind: 'paid_by_patient_as_credit', wallet_id: null, notes: ' نقدًا ' });
  // Without a date, the payment counts as made at the moment of recording.
  expect(row?.paid_at).toBe(row?.created_at);
});

it.each<[string, PaymentItem[], Options, string | RegExp]>([
  ['two currencies', [CROWN, FILLING_IN_EUROS], {}, 'one payment currency (got USD, EUR)'],
  ['credit in another', [CROWN], { creditDeposit: { amount: 1, currency: 'EUR' } }, 'one payment currency'],
  ['another patient’s treatment', [CROWN, { ...CROWN, id: 'implant' }], {}, /مريضًا آخر/],
  ['an unknown patient', [CROWN], { patientId: 'unknown' }, /./],
])('records nothing of a payment with %s', async (_what, items, options, reason) => {
  // A string only has to occur within the message; `/./` accepts any message that is not empty.
  await expect(pay(items, options)).rejects.toThrow(reason);
  expect(await stored()).toEqual({ rows: [], groups: [], entered: [] });
});
