import { toWesternDigits } from '@quorvelane/domain/arabic';
import { roundToCents } from '@quorvelane/domain/currencies';
import type { StoredRow } from '@quorvelane/domain/tables';
import {
  NEGATIVE_AMOUNT_KINDS,
  PATIENT_PAYMENT_KINDS,
  type TransactionKind,
  walletCurrencyOf,
} from '@quorvelane/domain/transactionKinds';
import type { Locator, Page } from 'playwright-core';
import { createBuildWalletTotalsByWalletQuery } from '../../apps/clinic/src/records/money/walletTotals/walletTotalsQueries.ts';
import { builder, type Query, toQuery } from './compileQuery.ts';
import { dataSystemOf } from './dataSystemOf.ts';

type Sums = Record<string, number>;
type Balance = { left: number; paid: number; total: number };
export type PatientMoney = { balances: Record<string, Balance>; credit: Sums };
type MoneyRow = StoredRow<'transactions'> & { kind: TransactionKind; currency: string; entered: number | null };

const add = (sums: Sums, key: string, amount: number) => {
  sums[key] = roundToCents((sums[key] ?? 0) + amount);
};
const withoutZeros = (sums: Sums) => Object.fromEntries(Object.entries(sums).filter(([, sum]) => sum !== 0));

/** The numbers of a text, as "١٬٢٣٤٫٥ US$" has one; marks of direction stand also between a sign and its digits. */
export const numbersOf = (text: string): number[] => {
  const plain = toWesternDigits(text).replace(/\p{Cf}/gu, '');
  return (plain.match(/-?\d[\d٬]*(٫\d+)?/g) ?? []).map((number) =>
    Number(number.replaceAll('٬', '').replace('٫', '.')),
  );
};

/** The numbers that a part shows now; none without the part, for which this doesn't wait: it may go at any time. */
export const numbersIn = async (part: Locator) => numbersOf((await part.allInnerTexts()).join('\n'));

const toBalance = ([left = Number.NaN, paid = Number.NaN, total = Number.NaN]: number[]): Balance => ({
  left,
  paid,
  total,
});

/** The sums on a patient's page: its headline, the currencies that are listed apart below it, and the credit. */
export const readShownMoney = async (page: Page, currencies: readonly string[]) => {
  const [parts, credit]: [PatientMoney['balances'], Sums] = [{}, {}];
  for (const currency of currencies) {
    const part = await numbersIn(page.getByTestId(`patient-balance-${currency}`));
    if (part.length > 0) parts[currency] = toBalance(part);
    const [amount] = await numbersIn(page.getByTestId(`patient-credit-amount-${currency}`));
    if (amount !== undefined) add(credit, currency, amount);
  }
  return { headline: toBalance(await numbersIn(page.getByTestId('patient-balance'))), parts, credit };
};

/**
 * Adds up the device's rows of `transactions` one by one: what a patient owes, has paid and has as credit, and what
 * lies in the clinic's wallets. `shownWallets` are the wallets as the application adds them up.
 */
export const readLedger = async (page: Page, patientId: string, organizationId: string) => {
  const system = await dataSystemOf(page);
  const readAll = <Row>({ sql, parameters }: Query) =>
    system.evaluate(({ powersync }, query) => powersync.getAll(query.sql, query.parameters), {
      sql,
      parameters,
    }) as Promise<Row[]>;
  const rows = await readAll<MoneyRow>({
    sql: `select *, (select amount from transaction_other_currency_amounts as other
      where transaction_id = transactions.id and other.currency = preferred_display_currency
      order by updated_at desc, id limit 1) as entered
      from transactions where organization_id = ? and paid_at is not null`,
    parameters: [organizationId],
  });
  const treatments = await readAll<{ amount: number; currency: string }>({
    sql: 'select amount, currency from treatments where patient_profile_id = ?',
    parameters: [patientId],
  });

  const [wallets, patient]: [Sums, PatientMoney] = [{}, { balances: {}, credit: {} }];
  const balanceIn = (currency: string) => {
    patient.balances[currency] ??= { left: 0, paid: 0, total: 0 };
    return patient.balances[currency];
  };
  for (const { amount, currency } of treatments) balanceIn(currency).total += amount;
  for (const row of rows) {
    const { kind, amount, currency } = row;
    const held = walletCurrencyOf(row);
    const handedOver = (held === currency ? amount : row.entered) ?? Number.NaN;
    const isApplied = kind === 'patient_credit_applied_to_treatment';
    // Credit came into its wallet when it was paid.
    const sign = NEGATIVE_AMOUNT_KINDS.includes(kind) ? -1 : 1;
    if (!isApplied) add(wallets, `${row.wallet_id ?? ''} ${held}`, sign * handedOver);
    if (row.patient_profile_id !== patientId) continue;
    if (PATIENT_PAYMENT_KINDS.includes(kind)) balanceIn(currency).paid += amount ?? 0;
    if (isApplied) add(patient.credit, held, -handedOver);
    if (kind === 'paid_by_patient_as_credit') add(patient.credit, currency, amount ?? 0);
  }
  for (const balance of Object.values(patient.balances)) {
    balance.left = roundToCents(Math.abs(balance.total - balance.paid));
    balance.paid = roundToCents(balance.paid);
  }

  const totals = await readAll<{ wallet_id: string | null; currency: string; total: number }>(
    toQuery(createBuildWalletTotalsByWalletQuery(organizationId, null, { includeCredits: true })(builder)),
  );
  const shownWallets: Sums = {};
  for (const { wallet_id, currency, total } of totals) add(shownWallets, `${wallet_id ?? ''} ${currency}`, total);
  return {
    patient: { ...patient, credit: withoutZeros(patient.credit) },
    wallets: withoutZeros(wallets),
    shownWallets: withoutZeros(shownWallets),
  };
};
