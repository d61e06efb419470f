import type { ClinicDatabase } from '@quorvelane/domain/tables';
import {
  ALL_KNOWN_TRANSACTION_KINDS,
  isOfKind,
  PATIENT_CREDIT_DEPOSIT_KINDS,
  PATIENT_CREDIT_WITHDRAWAL_KINDS,
} from '@quorvelane/domain/transactionKinds';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { amountInCurrencySql } from '#/records/money/convertedAmountSql';
import { signSql } from '#/records/money/moneySql';

/** A day of the device's calendar, as "2026-12-25", with the instants at which it and the next one begin. */
export type LedgerDay = readonly [date: string, start: string, end: string];

export type SummedDays = { displayCurrency: string; days: readonly LedgerDay[] };

/** Deposits of credit don't count: they become income once a treatment is paid with them. */
const SUMMED_KINDS = ALL_KNOWN_TRANSACTION_KINDS.filter((kind) => !PATIENT_CREDIT_DEPOSIT_KINDS.includes(kind));

export const isSummedKind = (kind: string | null) => isOfKind(SUMMED_KINDS, kind);

/**
 * The net total of each day in one currency, of the `transactions` that meet the conditions. Days without any have no
 * row. `credit_difference` is the credit that was deposited less the credit that was used.
 */
export const sumsOfDays = (
  db: Kysely<ClinicDatabase>,
  { conditions, displayCurrency, days }: SummedDays & { conditions: readonly RawBuilder<boolean>[] },
) => {
  const amount = amountInCurrencySql('transactions', sql.val(displayCurrency));
  let rows = db
    .selectFrom(sql<{ value: string }>`json_each(${JSON.stringify(days)})`.as('days'))
    // A cross join makes the days the outer loop in SQLite, and each finds its rows by an index. The other way round,
    // all transactions would be read.
    .crossJoin('transactions')
    .where(sql<boolean>`transactions.paid_at >= days.value ->> 1 and transactions.paid_at < days.value ->> 2`)
    .where('transactions.amount', 'is not', null)
    .where(sql<boolean>`transactions.kind in ${among(ALL_KNOWN_TRANSACTION_KINDS)}`);
  // The unary plus keeps SQLite from using another index for these conditions: no index finds fewer rows than the one
  // by days.
  for (const condition of conditions) rows = rows.where(sql<boolean>`+${condition}`);
  const counted = rows
    .select([
      sql<string>`days.value ->> 0`.as('group_date'),
      sql<number | null>`${signSql('transactions.kind')} * ${amount}`.as('signed'),
      'transactions.kind',
      'transactions.amount',
    ])
    // The limit keeps SQLite from merging this query into the outer one, where each amount would be looked up twice.
    .limit(sql.lit(-1));
  const isSummed = sql`kind in ${among(SUMMED_KINDS)}`;
  return db
    .selectFrom(counted.as('counted'))
    .groupBy('group_date')
    .having(sql<boolean>`sum(${isSummed})`)
    .select([
      'group_date',
      sql<number>`coalesce(sum(signed * (${isSummed})), 0)`.as('total'),
      sql<number>`sum(${isSummed} and signed is null)`.as('missing_conversions'),
      // Rows without a value in the currency count with their own amount: only whether there is a difference matters.
      sql<number>`round(sum(coalesce(signed, amount) * (case when not ${isSummed} then 1
        when kind in ${among(PATIENT_CREDIT_WITHDRAWAL_KINDS)} then -1 else 0 end)), 2)`.as('credit_difference'),
    ]);
};
