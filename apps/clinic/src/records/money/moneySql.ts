import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { NEGATIVE_AMOUNT_KINDS, RECEIVED_CURRENCY_KINDS } from '@quorvelane/domain/transactionKinds';
import { type ExpressionBuilder, type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { latestConversionAmountSql } from './convertedAmountSql';

/** The columns that the SQL fragments below read. Queries with other aliases pass their own. */
export const TRANSACTIONS_WALLET_COLUMNS = {
  id: 'transactions.id',
  kind: 'transactions.kind',
  currency: 'transactions.currency',
  preferredDisplayCurrency: 'transactions.preferred_display_currency',
  amount: 'transactions.amount',
};
type Columns = typeof TRANSACTIONS_WALLET_COLUMNS;

const isReceived = ({ kind, preferredDisplayCurrency }: Columns) =>
  sql`${sql.ref(kind)} in ${among(RECEIVED_CURRENCY_KINDS)} and ${sql.ref(preferredDisplayCurrency)} is not null`;

/** The currency in which a wallet holds the row's money. */
export const walletCurrencySql = (columns = TRANSACTIONS_WALLET_COLUMNS): RawBuilder<string> =>
  sql`(case when ${isReceived(columns)} then ${sql.ref(columns.preferredDisplayCurrency)} else ${sql.ref(columns.currency)} end)`;

/** The row's amount in the currency of its wallet; null if that amount is missing. */
export const walletAmountSql = (columns = TRANSACTIONS_WALLET_COLUMNS): RawBuilder<number | null> =>
  sql`(case when ${isReceived(columns)} and ${sql.ref(columns.preferredDisplayCurrency)} <> ${sql.ref(columns.currency)}
    then ${latestConversionAmountSql(columns.id, sql.ref(columns.preferredDisplayCurrency))}
    else ${sql.ref(columns.amount)} end)`;

/** 1 for kinds of income, -1 for kinds of expenses. */
export const signSql = (kind: string) =>
  sql<number>`(case when ${sql.ref(kind)} in ${among(NEGATIVE_AMOUNT_KINDS)} then -1 else 1 end)`;

/** The row's amount in the currency of its wallet, negative if money leaves the wallet. */
export const signedWalletAmountSql = (columns = TRANSACTIONS_WALLET_COLUMNS): RawBuilder<number | null> =>
  sql`(${signSql(columns.kind)} * ${walletAmountSql(columns)})`;

/** The stored amount with its sign, for profit and loss. */
export const amountWithSign = (_builder: ExpressionBuilder<ClinicDatabase, 'transactions'>): RawBuilder<number> =>
  sql`(${signSql('transactions.kind')} * transactions.amount)`;

/** The condition for rows in the default wallet of one of the currencies. */
export const defaultWalletOfCurrenciesSql = (
  _builder: ExpressionBuilder<ClinicDatabase, 'transactions'>,
  currencies: readonly string[],
): RawBuilder<boolean> =>
  currencies.length === 0
    ? sql`false`
    : sql`(+transactions.wallet_id is null and ${walletCurrencySql()} in (${sql.join(currencies)}))`;
