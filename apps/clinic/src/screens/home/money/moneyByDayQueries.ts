import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { LEAST_AMOUNT, NON_PNL_WALLET_KINDS, PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type ExpressionBuilder, type Kysely, type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { watchesTables } from '#/library/data/LiveQuery';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { amountWithSign } from '#/records/money/moneySql';
import { askedAmountSql } from '#/records/money/treatmentPaymentSql';

type Transactions = ExpressionBuilder<ClinicDatabase, 'transactions'>;

type Series = {
  /** The date by which a row counts: expected money has no `paid_at` yet. */
  dateColumn: 'paid_at' | 'due_at';
  isCounted: (transactions: Transactions) => RawBuilder<boolean>;
  amount: (transactions: Transactions) => RawBuilder<number>;
};

const isIncome: Series['isCounted'] = (transactions) =>
  sql`(${amountWithSign(transactions)} > 0 and transactions.kind in ${among(PATIENT_PAYMENT_KINDS)})`;
const isExpense: Series['isCounted'] = (transactions) =>
  sql`(${amountWithSign(transactions)} < 0 and transactions.kind not in ${among(NON_PNL_WALLET_KINDS)})`;

/** The sums of one currency by local day. Without `organizationId`, those of all clinics. */
const createSeries =
  ({ dateColumn, isCounted, amount }: Series) =>
  (start: Date, end: Date, currency: string, organizationId?: string) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', { localDate }: DbHelpers) => {
    const date = `transactions.${dateColumn}` as const;
    return db
      .selectFrom('transactions')
      .select((transactions) => [
        sql<number>`sum(${amount(transactions)})`.as('daily_amount'),
        transactions.fn.countAll<number>().as('transaction_count'),
        localDate(sql.ref(date), start, end).as('transaction_date'),
      ])
      .where('transactions.currency', '=', currency as never)
      .where(date, '>=', start.toISOString())
      .where(date, '<=', end.toISOString())
      .where(isCounted)
      .$if(dateColumn === 'due_at', (query) => query.where('transactions.paid_at', 'is', null))
      .$if(organizationId !== undefined, (query) =>
        query.where('transactions.organization_id', '=', organizationId as string),
      )
      .groupBy('transaction_date')
      .orderBy('transaction_date');
  };

export const createBuildPaidRevenueQuery = createSeries({
  dateColumn: 'paid_at',
  isCounted: isIncome,
  amount: amountWithSign,
});

/**
 * Money that was given back, entered as a negative payment, lowers the sum of its day. In the expected expenses, it
 * raises the sum.
 */
export const createBuildPaidExpensesQuery = createSeries({
  dateColumn: 'paid_at',
  isCounted: isExpense,
  amount: () => sql`transactions.amount`,
});

export const createBuildPredictedIncomeQuery = createSeries({
  dateColumn: 'due_at',
  isCounted: () => sql`${askedAmountSql} >= ${sql.lit(LEAST_AMOUNT)}`,
  amount: () => sql`${askedAmountSql}`,
});

export const createBuildPredictedExpensesQuery = createSeries({
  dateColumn: 'due_at',
  isCounted: isExpense,
  amount: (transactions) => sql`abs(${amountWithSign(transactions)})`,
});

/**
 * The currencies of `transactions`, the most frequent first. With a period, a large clinic's other rows aren't read.
 */
export const createBuildCurrenciesQuery = rememberBuilders(
  (organizationId?: string, period?: { start: Date; end: Date }) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('transactions')
      .select('currency')
      .$if(organizationId !== undefined, (query) => query.where('organization_id', '=', organizationId as string))
      .$if(period !== undefined, (query) =>
        query
          .where('paid_at', '>=', (period as { start: Date }).start.toISOString())
          .where('paid_at', '<=', (period as { end: Date }).end.toISOString()),
      )
      .groupBy('currency')
      .orderBy(({ fn }) => fn.countAll(), 'desc')
      .orderBy('currency'),
);

const SERIES = {
  income: createBuildPaidRevenueQuery,
  expenses: createBuildPaidExpensesQuery,
  expectedIncome: createBuildPredictedIncomeQuery,
  expectedExpenses: createBuildPredictedExpensesQuery,
};
export type SeriesName = keyof typeof SERIES;

/** All four series at once, so that the days of a chart change together. */
export const createBuildMoneyByDayQuery = rememberBuilders(
  (...given: Parameters<typeof createBuildPaidRevenueQuery>) =>
    (db: Kysely<ClinicDatabase>, dialect: 'sqlite3', helpers: DbHelpers) => {
      const series = Object.entries(SERIES).map(
        ([name, createBuild]) =>
          sql`select ${sql.lit(name)} as series, * from (${createBuild(...given)(db, dialect, helpers)})`,
      );
      return watchesTables(
        db
          .selectFrom(
            sql<{
              series: SeriesName;
              daily_amount: number;
              transaction_date: string;
            }>`(${sql.join(series, sql` union all `)})`.as('days'),
          )
          .select(['series', 'daily_amount', 'transaction_date']),
        ['transactions', 'treatments', 'transaction_other_currency_amounts'],
      );
    },
);
