/*
 * Checks the application's money queries against sums made by hand from the stored rows, and
 * returns each disagreement as a line of text; an empty list means that all agree. The wallets
 * come first, then one pass over the payments builds up the cash, each patient's bill and credit,
 * and what is left to pay on each treatment. These sums are then compared with the queries for
 * balances, payable treatments and credit. Labs and doctors are added up in `findAccountGaps`,
 * which borrows the same conversion between currencies.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { dbHelpers } from '../../apps/clinic/src/library/data/dbHelpers';
import { createBuildPatientBalanceQuery } from '../../apps/clinic/src/records/ledger/patientBalance/createBuildPatientBalanceQuery';
import {
  createBuildWalletTotalsByCurrencyQuery,
  createBuildWalletTotalsByWalletQuery,
} from '../../apps/clinic/src/records/money/walletTotals/walletTotalsQueries';
import { createBuildPayableTreatmentsQuery } from '../../apps/clinic/src/records/payments/credit/createBuildPayableTreatmentsQuery';
import {
  creditToShow,
  getPatientBalanceByCurrency,
} from '../../apps/clinic/src/records/payments/credit/patientBalance';
import { findAccountGaps } from './findAccountGaps';
import { SEES_ALL } from './seesAll';

type Db = Kysely<ClinicDatabase>;
type Sums = Record<string, number>;

/**
 * These kinds take money out of a wallet, so their amounts, stored as positive numbers, are
 * subtracted.
 */
const OUTGOING = [
  'paid_by_organization_as_expense',
  'paid_by_organization_to_organization_member',
  'deducted_from_organization_capital',
  'transferred_out_of_wallet',
];
/**
 * The kinds that pay for a treatment, whether with new money or with credit given earlier.
 */
const PAYING = ['paid_by_patient_to_organization', 'patient_credit_applied_to_treatment'];

const add = (sums: Sums, key: string | null | undefined, amount: number) => {
  sums[key ?? ''] = (sums[key ?? ''] ?? 0) + amount;
};

/** Rounds the sums to cents, and leaves out those of 0. */
const tidy = (sums: Sums) =>
  Object.fromEntries(
    Object.entries(sums)
      .map(([key, amount]): [string, number] => [key, Math.round(amount * 100) / 100 || 0])
      .filter(([, amount]) => amount !== 0)
      .sort(([one], [other]) => (one < other ? -1 : 1)),
  );

/**
 * A currency missing on one side counts as 0. Sums of 10.00 and 10.01 are the same, 10.00 and
 * 10.03 are not. NaN is never below the limit, so an unknown amount always counts as a difference.
 */
const isSame = (one: Sums, other: Sums) =>
  [...new Set([...Object.keys(one), ...Object.keys(other)])].every(
    // Each row may have been rounded.
    (key) => Math.abs((one[key] ?? 0) - (other[key] ?? 0)) < 0.02,
  );

/** The money in all wallets by currency, including the patients' credit. */
export const countCash = async (db: Db, organizationId: string): Promise<Sums> => {
  const totals = await createBuildWalletTotalsByCurrencyQuery(organizationId, undefined, { includeCredits: true })(
    db,
  ).execute();
  return tidy(Object.fromEntries(totals.map(({ currency, total }) => [currency, total])));
};

const differ = (what: string, shown: Sums, counted: Sums): string[] =>
  isSame(shown, counted) ? [] : [`${what}: ${JSON.stringify(tidy(shown))} is ${JSON.stringify(tidy(counted))}`];

/** Finds wallets whose totals differ from the sum of their rows, and transfers whose sides are not a pair. */
const findWalletGaps = async (db: Db, organizationId: string): Promise<string[]> => {
  const others = await db.selectFrom('transaction_other_currency_amounts').selectAll().execute();
  // Keyed by payment and currency together, since one payment may have amounts in several
  // currencies.
  const handedOver = new Map(others.map((row) => [`${row.transaction_id} ${row.currency}`, row.amount]));
  const rows = await db.selectFrom('transactions').selectAll().where('paid_at', 'is not', null).execute();
  const counted: Sums = {};
  const transfers = new Map<string, StoredRow<'transactions'>[]>();
  for (const row of rows) {
    const { id, kind, amount, currency, preferred_display_currency: received, wallet_id, transfer_group_id } = row;
    if (transfer_group_id) transfers.set(transfer_group_id, [...(transfers.get(transfer_group_id) ?? []), row]);
    // Credit spent on a treatment moves no cash: the money came into a wallet when the credit was
    // paid in. Counting it here would count it twice.
    if (kind === 'patient_credit_applied_to_treatment') continue;
    // A payment of 10 USD that was handed over as 9 EUR counts as 9 under EUR. If the amount
    // handed over is not recorded, NaN makes the wallet show up as a gap.
    const held = (received ? handedOver.get(`${id} ${received}`) : amount) ?? Number.NaN;
    add(counted, `${wallet_id ?? 'default'} ${received ?? currency}`, OUTGOING.includes(kind ?? '') ? -held : held);
  }
  const totals = await createBuildWalletTotalsByWalletQuery(organizationId, undefined, { includeCredits: true })(
    db,
  ).execute();
  const shown = Object.fromEntries(totals.map((row) => [`${row.wallet_id ?? 'default'} ${row.currency}`, row.total]));
  // The query itself reports payments that it could not put into a total. They are named here even
  // if the sums happen to agree.
  const missing = totals.filter(({ missing_count }) => missing_count > 0);
  return [
    ...differ('What lies in the wallets', shown, counted),
    ...missing.map(({ currency, missing_count }) => `${missing_count} payments are in no total of ${currency}`),
    ...[...transfers.values()].flatMap((legs) => {
      const [out, into] = legs.toSorted((one, other) => ((one.kind ?? '') > (other.kind ?? '') ? -1 : 1));
      // Only paid rows were gathered, so a transfer with one unpaid side has a single leg here and
      // is reported.
      const isWhole = legs.length === 2 && out?.kind !== into?.kind && out?.paid_at === into?.paid_at;
      // Sides in one currency must be equal: 100 USD out and 95 USD in is a gap. Between two
      // currencies the amounts may differ, as with 100 USD out and 95 EUR in.
      const isEven = out?.currency !== into?.currency || out?.amount === into?.amount;
      return isWhole && isEven ? [] : `Half a transfer: ${JSON.stringify(legs)}`;
    }),
  ];
};

/** `findWalletGaps` within one transaction, for a device that the sync writes to meanwhile. */
export const findWalletGapsNow = (db: Db, organizationId: string): Promise<string[]> =>
  db.transaction().execute((tx) => findWalletGaps(tx, organizationId));

/** Adds up the rows of `transactions` by hand, and returns where the screens show something else. */
export const findMoneyGaps = async (db: Db, organizationId: string): Promise<string[]> => {
  // The queries from here on are not wrapped in a transaction of their own. Unless the caller
  // passes one, nothing may write meanwhile, or rows read at different moments would look like
  // gaps.
  const gaps = await findWalletGaps(db, organizationId);
  const compare = (...sums: Parameters<typeof differ>) => void gaps.push(...differ(...sums));
  const payments = await db.selectFrom('transactions').selectAll().execute();
  const treatments = new Map((await db.selectFrom('treatments').selectAll().execute()).map((row) => [row.id, row]));
  const wallets = new Map((await db.selectFrom('wallets').selectAll().execute()).map((row) => [row.id, row.currency]));
  const others = await db.selectFrom('transaction_other_currency_amounts').selectAll().execute();
  const byPayment = new Map<string, Sums>();
  for (const { transaction_id, currency, amount } of others) {
    const known = byPayment.get(transaction_id ?? '') ?? {};
    // Two amounts in one currency would leave the worth of the payment open, so this is a gap in
    // itself. The later row is used for the sums.
    if (currency && currency in known) gaps.push(`${transaction_id} has two amounts in ${currency}`);
    byPayment.set(transaction_id ?? '', { ...known, [currency ?? '']: amount ?? Number.NaN });
  }
  // Takes the payment's own amount if the currency is the same, otherwise the recorded one. No
  // exchange rate is ever worked out: without a record the result is NaN.
  const worthIn = (payment: StoredRow<'transactions'>, currency: string) =>
    (payment.currency === currency ? payment.amount : byPayment.get(payment.id)?.[currency]) ?? Number.NaN;

  // Starts at the full price of each treatment. The payments below are taken off, and an overpaid
  // treatment ends below 0.
  const left: Sums = Object.fromEntries([...treatments.values()].map(({ id, amount }) => [id, amount ?? 0]));
  const cash: Sums = {};
  const bills = new Map<string, { cost: Sums; paid: Sums; credit: Sums }>();
  // Makes an empty bill at first use, so a patient who only has payments, or only treatments, gets
  // one too.
  const billOf = (patientId: string | null) => {
    const bill = bills.get(patientId ?? '') ?? { cost: {}, paid: {}, credit: {} };
    bills.set(patientId ?? '', bill);
    return bill;
  };
  for (const { patient_profile_id, currency, amount } of treatments.values()) {
    add(billOf(patient_profile_id).cost, currency, amount ?? 0);
  }
  for (const payment of payments) {
    const { id, kind, currency, patient_profile_id, treatment_id, wallet_id } = payment;
    const received = payment.preferred_display_currency ?? currency ?? '';
    // Written as a negation so that an amount which is not a number is caught along with the
    // negative ones: NaN >= 0 is false.
    if (!(Number(payment.amount) >= 0)) gaps.push(`${kind} ${id} is of ${payment.amount}`);
    // A wallet holds one currency, which must be that of the money handed over, not that of the
    // price.
    if (wallet_id && wallets.get(wallet_id) !== received) gaps.push(`${kind} ${id} lies in a wallet for other money`);
    // Money that goes out, even when it names a patient, changes only the cash and no bill. The
    // same holds for income without a patient.
    if (!patient_profile_id || OUTGOING.includes(kind ?? '')) {
      add(cash, received, (OUTGOING.includes(kind ?? '') ? -1 : 1) * worthIn(payment, received));
      continue;
    }
    const bill = billOf(patient_profile_id);
    // Paying in credit raises both the credit here and the cash below, as the `else` belongs only
    // to the next `if`. After 50 paid in and 30 of it used on a treatment, the cash is 50, the
    // credit 20 and the bill has 30 paid.
    if (kind === 'paid_by_patient_as_credit') add(bill.credit, currency, payment.amount ?? 0);
    if (kind === 'patient_credit_applied_to_treatment') add(bill.credit, received, -worthIn(payment, received));
    else add(cash, received, worthIn(payment, received));
    if (!PAYING.includes(kind ?? '')) continue;
    const treatment = treatments.get(treatment_id ?? '');
    // A payment whose treatment is unknown or belongs to another patient is reported, and left out
    // of the bill and of what is left to pay.
    if (treatment?.patient_profile_id !== patient_profile_id) gaps.push(`${kind} ${id} pays for somebody else`);
    else {
      // Both sums are in the currency of the treatment, so a payment in other money needs a
      // recorded amount in it.
      add(bill.paid, treatment?.currency, worthIn(payment, treatment?.currency ?? ''));
      add(left, treatment?.id, -worthIn(payment, treatment?.currency ?? ''));
    }
  }

  for (const account of await findAccountGaps(db, { payments, treatments, worthIn })) compare(...account);
  compare('The cash', await countCash(db, organizationId), cash);
  for (const [patientId, { cost, paid, credit }] of bills) {
    const shown = await createBuildPatientBalanceQuery(
      { patientId, treatmentId: null, filters: null },
      SEES_ALL,
    )(db).execute();
    const column = (name: 'total_cost' | 'total_paid') =>
      Object.fromEntries(shown.map((row) => [row.currency, row[name]]));
    compare(`The bill of ${patientId}`, column('total_cost'), cost);
    compare(`What ${patientId} paid`, column('total_paid'), paid);
    const payables = await createBuildPayableTreatmentsQuery(organizationId, null, patientId)(
      db,
      'sqlite3',
      dbHelpers,
    ).execute();
    // Treatments paid in full or beyond are not on offer, so they are left out here too. Of a
    // price of 100 with 60 paid, 40 is owed. The limit of half a cent keeps remainders of
    // floating-point sums, such as 0.0000001, from counting as debt.
    const isOwed = ([id, amount]: [string, number]) =>
      treatments.get(id)?.patient_profile_id === patientId && amount >= 0.005;
    compare(
      `What ${patientId} can pay`,
      Object.fromEntries(payables.map(({ id, remaining_amount }) => [id, remaining_amount])),
      Object.fromEntries(Object.entries(left).filter(isOwed)),
    );
    // Credit is below 0 where two devices used the same: the card warns of it.
    const balances = await getPatientBalanceByCurrency(db, { patientProfileId: patientId });
    // Compared in the form that the screen shows, after `creditToShow` has worked on the balances.
    compare(`The credit of ${patientId}`, Object.fromEntries(creditToShow(balances)), credit);
  }
  return gaps;
};
