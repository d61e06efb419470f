import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { ALL_KNOWN_TRANSACTION_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { exclusiveEndOfLocalDate } from '#/utils/exclusiveEndOfLocalDate';
import { signedWalletAmountSql, walletCurrencySql } from '../moneySql';
import { walletTotalKinds } from './walletCredits';

type Db = Kysely<ClinicDatabase>;
/** The last day to count; null for all time. */
type AsOf = string | Date | null;
type Options = {
  includeCredits?: boolean;
  /** Counts this wallet only; null counts the default wallets. */
  walletId?: string | null;
};

const COLUMNS = {
  id: 'money.id',
  kind: 'money.kind',
  currency: 'money.currency',
  preferredDisplayCurrency: 'money.preferred_display_currency',
  amount: 'money.amount',
};

/** The clinic's paid transactions of some kinds. It selects only what the index `wallet_totals` holds. */
const createBuildMovedMoneyQuery = (
  organizationId: string,
  asOf: AsOf | undefined,
  isKind: RawBuilder<boolean>,
  walletId?: string | null,
) => {
  const part = (db: Db, isPart: RawBuilder<boolean>) => {
    const rows = db
      .selectFrom('transactions')
      .where('organization_id', '=', organizationId)
      .where('paid_at', 'is not', null)
      .where('amount', 'is not', null)
      .where(isKind)
      .where(isPart)
      .$if(walletId !== undefined, (query) => query.where('wallet_id', 'is', walletId ?? null))
      .select(['id', 'wallet_id', 'kind', 'currency', 'preferred_display_currency', 'amount']);
    return asOf ? rows.where('paid_at', '<', exclusiveEndOfLocalDate(asOf)) : rows;
  };
  // Two ranges of the index `wallet_totals`, joined by `union all`: with a single condition for both, SQLite would read
  // the rows themselves.
  return (db: Db) =>
    part(db, sql`preferred_display_currency is null`).unionAll(part(db, sql`preferred_display_currency >= ''`));
};

const createBuildCountedMoneyQuery = (
  organizationId: string,
  asOf?: AsOf,
  { includeCredits = false, walletId }: Options = {},
) => {
  const build = createBuildMovedMoneyQuery(
    organizationId,
    asOf,
    sql`kind in ${among(walletTotalKinds(includeCredits))}`,
    walletId,
  );
  return (db: Db) =>
    db
      .selectFrom(build(db).as('money'))
      .select([
        'money.wallet_id',
        walletCurrencySql(COLUMNS).as('currency'),
        signedWalletAmountSql(COLUMNS).as('signed'),
      ])
      // The limit keeps SQLite from merging this query into the outer one, where each amount would be looked up twice.
      .limit(sql.lit(-1));
};

const total = sql<number>`coalesce(sum(signed), 0)`.as('total');
/**
 * The number of rows that are missing from the total, because their amount in the wallet's currency is not recorded.
 */
const missing = sql<number>`sum(signed is null)`.as('missing_count');

/** The clinic's total in each currency, across all wallets. */
export const createBuildWalletTotalsByCurrencyQuery = (...asked: Parameters<typeof createBuildCountedMoneyQuery>) => {
  const build = createBuildCountedMoneyQuery(...asked);
  return (db: Db) => db.selectFrom(build(db).as('counted')).groupBy('currency').select(['currency', total, missing]);
};

/** The total of each wallet. Rows without a wallet id are the default wallets of their currencies. */
export const createBuildWalletTotalsByWalletQuery = (...asked: Parameters<typeof createBuildCountedMoneyQuery>) => {
  const build = createBuildCountedMoneyQuery(...asked);
  return (db: Db) =>
    db
      .selectFrom(build(db).as('counted'))
      .groupBy(['wallet_id', 'currency'])
      .select(['wallet_id', 'currency', total, missing]);
};

/** Counts the rows of each wallet that are missing from its total because only newer versions know their kind. */
export const createBuildUnknownKindCountsQuery = (organizationId: string, asOf?: AsOf) => {
  const build = createBuildMovedMoneyQuery(
    organizationId,
    asOf,
    sql`kind not in ${among(ALL_KNOWN_TRANSACTION_KINDS)}`,
  );
  return (db: Db) =>
    db
      .selectFrom(build(db).as('money'))
      .groupBy(['money.wallet_id', walletCurrencySql(COLUMNS)])
      .select((row) => [
        'money.wallet_id',
        walletCurrencySql(COLUMNS).as('currency'),
        row.fn.countAll<number>().as('unknown_count'),
      ]);
};
