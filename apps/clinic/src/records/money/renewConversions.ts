import { type CurrencyRate, convertAmount, roundToCents } from '@quorvelane/domain/currencies';
import { needsConversion, PRICED_TABLES, type PricedTable } from '@quorvelane/domain/otherCurrencies';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { getClosestCurrencyRate } from './rates/currencyRates';

type Money = {
  amount: number | null;
  currency: string | null;
  paid_at?: string | null;
  preferred_display_currency?: string | null;
};

const clinicOfPatient = (patientId: RawBuilder<unknown>) =>
  sql`(select organization_id from patient_profiles where id = ${patientId})`;

/** Columns of the row `priced`, and whether the amount `other` is money that was counted, which is never converted. */
const COLUMNS = {
  transactions: {
    clinic: sql`priced.organization_id`,
    paidAt: sql`priced.paid_at`,
    preferred: sql`priced.preferred_display_currency`,
    isCounted: sql`(other.currency is priced.preferred_display_currency or exists (select 1 from transactions as leg
      where leg.transfer_group_id = priced.transfer_group_id and leg.currency = other.currency))`,
  },
  treatments: {
    clinic: clinicOfPatient(sql`priced.patient_profile_id`),
    paidAt: sql`null`,
    preferred: sql`null`,
    isCounted: sql`0`,
  },
  lab_work_items: {
    clinic: clinicOfPatient(sql`(select patient_profile_id from treatments where id = priced.treatment_id)`),
    paidAt: sql`null`,
    preferred: sql`null`,
    isCounted: sql`0`,
  },
} satisfies {
  readonly [Table in PricedTable]?: Record<'clinic' | 'paidAt' | 'preferred' | 'isCounted', RawBuilder<unknown>>;
};

type Conversion = Required<Money> & {
  id: string;
  pricedId: string;
  target: string;
  clinic: string | null;
  at: string;
};

/**
 * Converts prices and payments into the clinic's other currencies anew where their amount, currency or date was
 * corrected. The server does the same as soon as it has the correction, and ignores what devices send of it: without a
 * network, sums would otherwise count the former amount until then.
 *
 * Call it within the database transaction that has corrected the rows; `before` is how they were.
 */
export const renewConversions = async (
  tx: Kysely<ClinicDatabase>,
  table: keyof typeof COLUMNS,
  before: readonly (Money & { id: string })[],
): Promise<void> => {
  if (before.length === 0) return;
  const { amounts, key } = PRICED_TABLES[table];
  const { clinic, paidAt, preferred, isCounted } = COLUMNS[table];
  const { rows } = await sql<Conversion>`
    select other.id, other.currency as target, priced.id as "pricedId", priced.amount, priced.currency,
      ${paidAt} as paid_at, ${preferred} as preferred_display_currency, ${clinic} as clinic,
      coalesce(${paidAt}, priced.updated_at) as at
    from ${sql.table(amounts)} as other inner join ${sql.table(table)} as priced on priced.id = ${sql.ref(`other.${key}`)}
    where priced.id in (${sql.join(before.map(({ id }) => id))}) and not ${isCounted}`.execute(tx);

  const formerly = new Map(before.map((row) => [row.id, row]));
  const rates = new Map<string, CurrencyRate | null>();
  const rateOf = async ({ clinic: organizationId, currency, target, at }: Conversion) => {
    if (!currency || currency === target) return null;
    const asked = [currency, target, at].join();
    const known = rates.get(asked);
    if (known !== undefined) return known;
    const pair = { fromCurrency: currency, toCurrency: target };
    const rate = await getClosestCurrencyRate(tx, {
      ...pair,
      organizationId: organizationId ?? '',
      paidAt: new Date(at),
    });
    rates.set(asked, rate);
    return rate;
  };

  const updated_at = new Date().toISOString();
  // The three tables have the same columns.
  const stored = amounts as 'transaction_other_currency_amounts';
  for (const row of rows) {
    if (!needsConversion(table, formerly.get(row.pricedId) ?? {}, row)) continue;
    const rate = row.amount === null ? null : await rateOf(row);
    if (!rate || !row.currency || row.amount === null) {
      // Sums say that they lack it.
      await tx.deleteFrom(stored).where('id', '=', row.id).execute();
      continue;
    }
    const amount = roundToCents(convertAmount(row.amount, row.currency, row.target, rate));
    await tx.updateTable(stored).set({ amount, updated_at }).where('id', '=', row.id).execute();
  }
};
