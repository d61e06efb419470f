/*
 * Checks the payment group functions against a test database that is opened before each test and
 * closed after it. `pay` seeds transactions along with records of what was handed over in another
 * currency. The tests then follow a payment's life: its group is created, its rows must agree on
 * one currency, that currency stays locked while sibling rows exist, and a corrected amount is
 * carried over to the amount handed over.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  assertKeepsPaymentCurrency,
  assertOnePaymentCurrency,
  ensurePaymentGroup,
  getEnteredCurrency,
  insertPaymentGroup,
  keptEnteredCurrency,
  PAYMENT_CURRENCY_LOCKED_ERROR,
  writeEnteredAmount,
} from './paymentGroups';

const NOW = '2026-12-01T10:00:00.000Z';
/**
 * The notes hold blanks alone, so that the first test sees them trimmed and stored as null.
 */
const GROUP = {
  id: 'group',
  organizationId: 'clinic',
  kind: 'patient_payment',
  notes: '  ',
  createdByMemberId: 'member',
  nowIso: NOW,
} as const;

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
});
afterEach(() => database.powersync.close());

/** Inserts a transaction. `entered` is the amount that was handed over in another currency, oldest record first. */
const pay = async (row: Partial<StoredRow<'transactions'>> & { id: string }, entered: number[] = []) => {
  const { db } = database;
  // `row` is spread last, so its fields replace these defaults of a 100 USD patient payment.
  const values = { kind: 'paid_by_patient_to_organization', currency: 'USD', amount: 100, ...row } as const;
  await db.insertInto('transactions').values(values).execute();
  // Each record is dated one day after the one before it, so the last amount given is the latest.
  // The date pattern has room for nine amounts.
  for (const [index, amount] of entered.entries()) {
    // The currency comes from `preferred_display_currency`, so a row with `entered` amounts has to
    // set that field.
    const common = { transaction_id: row.id, currency: row.preferred_display_currency };
    await db
      .insertInto('transaction_other_currency_amounts')
      .values({ ...common, id: `${row.id} ${index}`, amount, updated_at: `2026-01-0${index + 1}T00:00:00.000Z` })
      .execute();
  }
};

it('creates a payment group only once', async () => {
  const { db } = database;
  await ensurePaymentGroup(db, GROUP);
  // The id is already stored, so nothing is inserted and the notes 'again' are dropped.
  await ensurePaymentGroup(db, { ...GROUP, notes: 'again' });
  expect(await db.selectFrom('payment_groups').select(['id', 'notes', 'created_at']).execute()).toEqual([
    { id: 'group', notes: null, created_at: NOW },
  ]);
});

it('creates no payment group without a clinic', async () => {
  await expect(insertPaymentGroup(database.db, { ...GROUP, organizationId: '' })).rejects.toThrow(
    'payment group without an organization',
  );
});

it('refuses a payment in two currencies', () => {
  // The first row has no entered currency and counts as USD, the second counts as EUR, which makes
  // two.
  const treatments = [{ currency: 'USD' }, { currency: 'EUR', enteredCurrency: 'EUR' }];
  expect(() => assertOnePaymentCurrency(treatments)).toThrow(
    "a payment's rows must share one payment currency (got USD, EUR)",
  );
  assertOnePaymentCurrency(treatments.map((row) => ({ ...row, enteredCurrency: 'EUR' })));
  // An empty entered currency falls back to the row's own, so both rows count as USD.
  assertOnePaymentCurrency([{ currency: 'USD', enteredCurrency: '' }, { currency: 'USD' }]);
});

it('refuses to change the currency of only one row of a payment', async () => {
  const { db } = database;
  const kind = 'paid_by_patient_as_credit';
  await pay({ id: 'first', payment_group_id: 'payment' });
  // This row is priced in EUR but was paid in USD, so it agrees with 'first' and pins it to USD.
  await pay({ id: 'second', payment_group_id: 'payment', currency: 'EUR', preferred_display_currency: 'USD' });
  await pay({ id: 'alone', payment_group_id: 'other payment' });
  await pay({ id: 'without a group' });
  // These two rows differ in currency from the start. Each may keep its own, but neither may move
  // to a third one.
  await pay({ id: 'dollars back', payment_group_id: 'deleted treatment', kind, amount: 60 });
  await pay({ id: 'euros back', payment_group_id: 'deleted treatment', kind, amount: 36, currency: 'EUR' });

  for (const [id, currency] of [
    ['first', 'EUR'],
    ['second', 'EUR'],
    ['dollars back', 'SYP'],
  ] as const) {
    await expect(assertKeepsPaymentCurrency(db, id, currency)).rejects.toThrow(PAYMENT_CURRENCY_LOCKED_ERROR);
  }
  // 'alone' and 'without a group' have no siblings that pin a currency, so they may change.
  // 'dollars back' passes because its currency stays the same, although its sibling is in EUR.
  for (const [id, currency] of [
    ['first', 'USD'],
    ['second', 'USD'],
    ['alone', 'EUR'],
    ['without a group', 'EUR'],
    ['dollars back', 'USD'],
    ['euros back', 'EUR'],
  ] as const) {
    await assertKeepsPaymentCurrency(db, id, currency);
  }
});

it('adjusts the amount that was handed over to a corrected amount, at the original rate', async () => {
  const { db } = database;
  const grouped = { payment_group_id: 'payment', preferred_display_currency: 'EUR' } as const;
  // The later record counts, so the rate is 110 / 100 = 1.1 and not 110 / 90.
  await pay({ ...grouped, id: 'euros', amount: 110 }, [90, 100]);
  await pay({ ...grouped, id: 'nothing', amount: 110 }, [0]);
  await pay({ ...grouped, id: 'unknown', amount: 110 });
  await pay({ id: 'dollars', payment_group_id: 'payment' });
  await pay({ id: 'crown', preferred_display_currency: 'SYP_adjusted2026' }, [13_000]);

  const kept = await keptEnteredCurrency(db, 'euros', 'USD');
  expect(kept).toEqual({ currency: 'EUR', rate: 1.1 });
  // In order: an entered amount of zero, which would mean dividing by zero; no entered amount; no
  // other currency; no payment group; no such row.
  for (const id of ['nothing', 'unknown', 'dollars', 'crown', 'nowhere']) {
    expect([id, await keptEnteredCurrency(db, id, 'USD')]).toEqual([id, null]);
  }
  // The row's own currency is USD. Asking for EUR means that it is being changed, so the old rate
  // no longer applies.
  expect(await keptEnteredCurrency(db, 'euros', 'EUR')).toBeNull();

  // `getEnteredCurrency` doesn't ask for a group, so 'crown' has a rate here: 100 / 13,000.
  const alone = await getEnteredCurrency(db, 'crown', 'USD');
  if (!kept || !alone) throw new Error('Both were paid in another currency');
  // 100 / 1.1 is rounded to six decimals, 90.909091. For 'crown', 150 / (100 / 13,000) gives
  // 19,500.
  await writeEnteredAmount(db, 'euros', kept, 100, NOW);
  await writeEnteredAmount(db, 'crown', alone, 150, NOW);
  const amounts = await db
    .selectFrom('transaction_other_currency_amounts')
    .where('transaction_id', 'in', ['euros', 'crown'])
    .orderBy('currency')
    .select(['currency', 'amount', 'updated_at'])
    .execute();
  // There is one EUR row although two were seeded, so writing replaces the earlier records instead
  // of adding to them.
  expect(amounts).toEqual([
    { currency: 'EUR', amount: 90.909091, updated_at: NOW },
    { currency: 'SYP_adjusted2026', amount: 19_500, updated_at: NOW },
  ]);
});
