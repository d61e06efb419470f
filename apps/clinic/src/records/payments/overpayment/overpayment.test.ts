/*
 * Runs the conversion and the deletion of treatments against real test databases and compares the
 * rows that remain. addTreatment and addMoney set up the case, readMoney turns the transactions
 * into short readable lines, and countWallets shows whether money appeared or vanished. The
 * current database is held in `db`, which is replaced before each test and, in the test with two
 * devices, also during it.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createBuildWalletTotalsByCurrencyQuery } from '#/records/money/walletTotals/walletTotalsQueries';
import { openTestDatabase } from '#test/openTestDatabase';
import { convertOverpaymentsToCredit, readOverpaymentConversion } from './convertOverpayments';
import { deleteTreatmentAndCreditPayments, deleteTreatmentWithPayments } from './deleteTreatment';

type Row = Partial<StoredRow<'transactions'>>;
type Device = Awaited<ReturnType<typeof openTestDatabase>>;

/**
 * Keeps every database a test opens, since some tests open more than the one from beforeEach, and
 * afterEach has to close them all.
 */
let devices: Device[] = [];
const openDevice = async () => {
  const device = await openTestDatabase();
  devices.push(device);
  return device.db;
};
let db: Device['db'];
beforeEach(async () => {
  db = await openDevice();
});
afterEach(async () => {
  await Promise.all(devices.map(({ powersync }) => powersync.close()));
  devices = [];
});

const OWNER = { patientProfileId: 'samer', organizationId: 'clinic', createdByMemberId: 'me' };
const CROWN = { treatmentId: 'crown', treatmentLabel: 'تاج - 16' };
const DIRECT = 'paid_by_patient_to_organization';
const APPLIED = 'patient_credit_applied_to_treatment';

const addTreatment = (price: number, id = 'crown') =>
  db
    .insertInto('treatments')
    .values({ id, patient_profile_id: 'samer', amount: price, currency: 'USD' } as StoredRow<'treatments'>)
    .execute();

/** The first is the oldest. `entered`: what was handed over, in euros. */
const addMoney = async (rows: readonly (Row & { entered?: number })[], treatment_id = 'crown') => {
  for (const [index, { entered, ...row }] of rows.entries()) {
    const id = row.id ?? `${treatment_id}-${index}`;
    // The index becomes a one-digit day with a 0 before it, so a list may have at most nine rows.
    // The dates also decide which payment is the newest.
    const day = `2026-03-0${index + 1}T09:00:00.000Z`;
    // `row` is spread after these values and after the kind and dates, so a case can override any
    // of them: `paid_at: null` makes a payment that is only due.
    const common = { id, treatment_id, patient_profile_id: 'samer', organization_id: 'clinic', currency: 'USD' };
    await db
      .insertInto('transactions')
      .values({ ...common, kind: DIRECT, paid_at: day, updated_at: day, ...row } as StoredRow<'transactions'>)
      .execute();
    if (entered === undefined) continue;
    await db
      .insertInto('transaction_other_currency_amounts')
      .values({ id: `${id}-eur`, transaction_id: id, currency: 'EUR', amount: entered })
      .execute();
  }
};

/** What lies in the wallets, in cents. */
const countWallets = async () => {
  // Credits are included, so money that moves from a treatment to credit must leave these totals
  // as they were. Comparing whole cents keeps floating-point remainders out.
  const wallets = await createBuildWalletTotalsByCurrencyQuery('clinic', null, { includeCredits: true })(db).execute();
  return wallets.map(({ currency, total }) => [currency, Math.round(total * 100)]);
};

/** All transactions by payment date, with the euros that were handed over for them. */
const readMoney = async () => {
  const entered = await db.selectFrom('transaction_other_currency_amounts').selectAll().execute();
  // The order explains the expected lists. SQLite puts NULL first, so a payment that is only due
  // leads, and a credit row, which has no treatment, stands before the rest of the payment whose
  // date it shares. Credits with the same date follow by creation time.
  const rows = await db
    .selectFrom('transactions')
    .selectAll()
    .orderBy('paid_at')
    .orderBy('treatment_id')
    .orderBy('created_at')
    .execute();
  // Every amount in another currency must still have its transaction. This catches leftovers
  // wherever readMoney is called after a deletion.
  expect(entered.filter(({ transaction_id: id }) => !rows.some((row) => row.id === id))).toEqual([]);
  return rows.map(({ id, kind, amount, treatment_id, currency }) => {
    const euros = entered.find(({ transaction_id }) => transaction_id === id)?.amount;
    const what = treatment_id ?? (kind === 'paid_by_patient_as_credit' ? 'credit' : kind);
    return `${what} ${amount} ${currency}${euros === undefined ? '' : ` = ${euros} EUR`}`;
  });
};

// The price is set against the payments, oldest first. In the first case 60 + 40 - 70 leaves 30
// too much, so the newest payment shrinks from 40 to 10. In the second, 120 - 90 = 30: the applied
// 20 is released whole, and only 10 comes from the real payment. With amounts in euros, both parts
// must add up to what was entered: 16.67 + 16.66 = 33.33, and 2.035 + 6.09 = 8.125.
it.each<[string, price: number, (Row & { entered?: number })[], string[], credited: object, released: object]>([
  [
    'shrinks the newest payment',
    70,
    [{ amount: 60 }, { amount: 40 }],
    ['crown 60 USD', 'credit 30 USD', 'crown 10 USD'],
    { USD: 30 },
    {},
  ],
  [
    'gives applied credit back first',
    90,
    [{ amount: 20, kind: APPLIED }, { amount: 100 }],
    ['credit 10 USD', 'crown 90 USD'],
    { USD: 10 },
    { USD: 20 },
  ],
  [
    'shrinks applied credit, which then counts less in its own currency too',
    90,
    [{ amount: 50 }, { amount: 50, kind: APPLIED, preferred_display_currency: 'EUR', entered: 40 }],
    ['crown 50 USD', 'crown 40 USD = 32 EUR'],
    {},
    { USD: 10 },
  ],
  [
    'leaves no rest that shows as 0.00',
    70,
    [{ amount: 69.996 }, { amount: 30.004 }],
    ['crown 69.996 USD', 'credit 30.004 USD'],
    { USD: 30 },
    {},
  ],
  [
    'divides what was handed over in another currency',
    75,
    [{ amount: 100, preferred_display_currency: 'EUR', entered: 8 }],
    ['credit 25 USD = 2 EUR', 'crown 75 USD = 6 EUR'],
    { USD: 25 },
    {},
  ],
  [
    'loses no cent of it, and makes none',
    50,
    [{ amount: 100, preferred_display_currency: 'EUR', entered: 33.33 }],
    ['credit 50 USD = 16.67 EUR', 'crown 50 USD = 16.66 EUR'],
    { USD: 50 },
    {},
  ],
  [
    'loses no fraction of a cent, which corrected amounts may have',
    75,
    [{ amount: 100, preferred_display_currency: 'EUR', entered: 8.125 }],
    ['credit 25 USD = 2.035 EUR', 'crown 75 USD = 6.09 EUR'],
    { USD: 25 },
    {},
  ],
  [
    'counts neither what is only due nor expenses',
    100,
    [{ amount: 100 }, { amount: 50, paid_at: null }, { amount: 50, kind: 'paid_by_organization_as_expense' }],
    ['crown 50 USD', 'crown 100 USD', 'crown 50 USD'],
    {},
    {},
  ],
])('%s when too much was paid', async (_what, price, payments, after, creditedByCurrency, releasedFromApplications) => {
  await addTreatment(price);
  await addMoney(payments);
  const wallets = await countWallets();
  const result = await convertOverpaymentsToCredit(db, { ...OWNER, treatments: [CROWN] });
  // A conversion only changes what money is for, so the wallets must hold the same before and
  // after.
  expect(await countWallets()).toEqual(wallets);
  expect(result).toMatchObject({ creditedByCurrency, releasedFromApplications });
  expect(await readMoney()).toEqual(after);
  // Nothing may be left to convert, not even a fraction of a cent, or the user would be offered
  // the same conversion again.
  expect(await readOverpaymentConversion(db, 'crown')).toBeUndefined();
  const groups = await db.selectFrom('payment_groups').select(['kind', 'notes']).execute();
  // Applied credit that is merely released makes no new credit row, and then there must be no
  // payment group either, as in the case where 50 of applied credit shrinks to 40.
  expect(groups).toEqual(result.creditRowIds.length > 0 ? [{ kind: 'credit_conversion', notes: null }] : []);
});

it('keeps the day and the wallet of the money, and says where it came from', async () => {
  await addTreatment(70);
  await addMoney([{ amount: 100, wallet_id: 'drawer' }]);
  const now = new Date('2026-05-01T10:00:00.000Z');
  const { creditRowIds } = await convertOverpaymentsToCredit(db, { ...OWNER, treatments: [CROWN], now });
  // The credit takes over the wallet and payment date of the money it came from, while only
  // `created_at` shows the time of the conversion. With today's payment date, the money would move
  // to another day in the accounts.
  const [credit] = await db.selectFrom('transactions').selectAll().where('id', 'in', creditRowIds).execute();
  expect(credit).toMatchObject({
    patient_profile_id: 'samer',
    organization_id: 'clinic',
    created_by_member_id: 'me',
    wallet_id: 'drawer',
    paid_at: '2026-03-01T09:00:00.000Z',
    created_at: now.toISOString(),
    notes: 'تم تحويل المبلغ المدفوع زيادة عن المعالجة "تاج - 16" إلى رصيد المريض',
  });
});

it('converts several treatments as one payment, or none of them', async () => {
  await addTreatment(10);
  await addTreatment(10, 'root');
  await addMoney([{ amount: 15.1 }]);
  await addMoney([{ amount: 15.2 }], 'root');
  // The treatment in the middle has no row. It must be skipped without stopping the one after it.
  const treatments = [CROWN, { treatmentId: 'gone', treatmentLabel: '' }, { treatmentId: 'root', treatmentLabel: '' }];

  await expect(convertOverpaymentsToCredit(db, { ...OWNER, organizationId: '', treatments })).rejects.toThrow();
  // After the rejected call both payments have their full amounts, so neither treatment was
  // converted on its own.
  expect(await readMoney()).toEqual(['crown 15.1 USD', 'root 15.2 USD']);

  const { creditedByCurrency } = await convertOverpaymentsToCredit(db, { ...OWNER, treatments });
  // The excesses are 5.1 and 5.2. The comparison is exact, so a floating-point remainder in the
  // sum would fail here.
  expect(creditedByCurrency).toEqual({ USD: 10.3 });
  const groups = await db
    .selectFrom('transactions')
    .where('treatment_id', 'is', null)
    .select('payment_group_id')
    .execute();
  // Two credit rows but a single group id: treatments converted in one call belong to one payment.
  expect(new Set(groups.map((row) => row.payment_group_id)).size).toBe(1);
  expect(groups).toHaveLength(2);
});

it('never gives one patient credit for what another has paid', async () => {
  await addTreatment(70);
  await addMoney([{ amount: 100 }]);
  // The treatment and its payment belong to the other patient, so both the conversion and the
  // deletion have to refuse before they change anything.
  const other = { ...OWNER, patientProfileId: 'rana' };
  await expect(convertOverpaymentsToCredit(db, { ...other, treatments: [CROWN] })).rejects.toThrow();
  await expect(deleteTreatmentAndCreditPayments(db, { ...other, ...CROWN })).rejects.toThrow();
  expect(await readMoney()).toEqual(['crown 100 USD']);
});

/**
 * Of these rows, 50 and 30 are money the patient really paid and become credit. The applied 20 is
 * released, and the expense and the 7 that is only due just disappear with the treatment.
 */
const MONEY: Row[] = [
  { amount: 50 },
  { amount: 30 },
  { amount: 20, kind: APPLIED },
  { amount: 5, kind: 'paid_by_organization_as_expense' },
  { amount: 7, paid_at: null },
];

it('deletes a treatment and keeps what was paid for it as credit', async () => {
  await addTreatment(100);
  await addMoney(MONEY);
  const result = await deleteTreatmentAndCreditPayments(db, { ...OWNER, ...CROWN });
  expect(result).toMatchObject({ creditedByCurrency: { USD: 80 }, releasedFromApplications: { USD: 20 } });
  // The released 20 has no row of its own here: once its application is gone, that credit is free
  // again. A new row for it would count it twice.
  expect(await readMoney()).toEqual(['credit 50 USD', 'credit 30 USD']);
  expect(await db.selectFrom('treatments').selectAll().execute()).toEqual([]);
  expect(await db.selectFrom('payment_groups').selectAll().execute()).toHaveLength(1);
  const notes = await db.selectFrom('transactions').select('notes').distinct().execute();
  expect(notes).toEqual([{ notes: 'تم حذف المعالجة "تاج - 16" ونقل المبالغ المدفوعة منها إلى رصيد المريض' }]);
});

it('deletes a treatment with all its money, and nothing else', async () => {
  await addTreatment(100);
  await addTreatment(100, 'root');
  // The additional payment has an amount in euros, so readMoney also checks that this amount is
  // deleted along with its transaction.
  await addMoney([...MONEY, { amount: 10, entered: 9 }]);
  await addMoney([{ amount: 1, entered: 2 }], 'root');
  const works = ['crown', 'root'].map((id) => ({ id, treatment_id: id }) as StoredRow<'lab_work_items'>);
  await db.insertInto('lab_work_items').values(works).execute();
  await deleteTreatmentWithPayments(db, { treatmentId: 'crown' });
  expect(await readMoney()).toEqual(['root 1 USD = 2 EUR']);
  expect(await db.selectFrom('treatments').select('id').execute()).toEqual([{ id: 'root' }]);
  expect(await db.selectFrom('lab_work_items').select('id').execute()).toEqual([{ id: 'root' }]);
});

it.each([
  ['an overpayment is converted', () => convertOverpaymentsToCredit(db, { ...OWNER, treatments: [CROWN] })],
  ['a treatment is deleted', () => deleteTreatmentAndCreditPayments(db, { ...OWNER, ...CROWN })],
])('makes the same credit out of the same money when %s on two devices', async (_what, act) => {
  // Each round starts from an empty database with the same money. Ids and group ids must come out
  // equal although the devices know nothing of each other; random ids would turn one conversion
  // made on both into two credits.
  const made: object[] = [];
  for (const _device of [1, 2]) {
    await addTreatment(70);
    await addMoney([{ amount: 60 }, { amount: 40 }]);
    await act();
    const credit = await db.selectFrom('transactions').where('treatment_id', 'is', null);
    made.push(await credit.select(['id', 'amount', 'payment_group_id']).orderBy('id').execute());
    // `act` reads `db` when it is called, so the next round works on the new database.
    db = await openDevice();
  }
  expect(made[1]).toEqual(made[0]);
});

it('makes new credit when the same payment becomes too much again', async () => {
  await addTreatment(70);
  await addMoney([{ amount: 100 }]);
  const convert = () => convertOverpaymentsToCredit(db, { ...OWNER, treatments: [CROWN] });
  await convert();
  // The payment is down to 70 after the first conversion, so a price of 50 makes another 20 too
  // much. That credit has to be added to the first one, not replace it.
  await db.updateTable('treatments').set({ amount: 50 }).execute();
  await convert();
  expect(await readMoney()).toEqual(['credit 30 USD', 'credit 20 USD', 'crown 50 USD']);

  // Somebody corrects the payment to an amount of which credit was made before: this is other money.
  await db
    .updateTable('transactions')
    .set({ amount: 70, updated_at: '2026-04-01T09:00:00.000Z' })
    .where('id', '=', 'crown-0')
    .execute();
  // Again 70 is reduced to 50, with the same payment and the same amounts as in the second
  // conversion. Only the changed `updated_at` tells them apart, and a third credit must still
  // appear.
  await convert();
  expect(await readMoney()).toEqual(['credit 30 USD', 'credit 20 USD', 'credit 20 USD', 'crown 50 USD']);
});
