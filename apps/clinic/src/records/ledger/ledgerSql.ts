import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type ExpressionBuilder, type RawBuilder, sql } from 'kysely';
import { anyHolds } from '#/library/data/anyHolds';
import { defaultWalletOfCurrenciesSql } from '../money/moneySql';
import { parseWalletKey } from '../money/wallets/walletKeys';

/** The columns of a row's payment group that lists of money need. The query must join `payment_groups`. */
export const PAYMENT_GROUP_LIST_COLUMNS = [
  'transactions.payment_group_id',
  'payment_groups.notes as group_notes',
  'payment_groups.created_by_member_id as group_created_by_member_id',
  'payment_groups.kind as group_kind',
] as const;

/** How many rows the payment group has in all; a filtered list may show only some of them. Null without a group. */
export const paymentGroupRowCountSql: RawBuilder<number | null> =
  sql`case when transactions.payment_group_id is not null
  then (select count(*) from transactions as grouped where grouped.payment_group_id = transactions.payment_group_id) end`;

export const hasIds = <Id>(ids: readonly Id[] | null | undefined): ids is readonly [Id, ...Id[]] =>
  ids !== null && ids !== undefined && ids.length > 0;

/** Whether a row's money is in one of the wallets, given by their keys (see `records/money/wallets/walletKeys`). */
export const walletKeysPredicate = (
  eb: ExpressionBuilder<ClinicDatabase, 'transactions'>,
  walletKeys: readonly string[],
): RawBuilder<boolean> => {
  const wallets = walletKeys.map(parseWalletKey);
  const ids = wallets.flatMap((wallet) => (wallet.kind === 'custom' ? [wallet.walletId] : []));
  const currencies = wallets.flatMap((wallet) => (wallet.kind === 'default' ? [wallet.currency] : []));
  const isInOwn = hasIds(ids) ? [sql<boolean>`+transactions.wallet_id in (${sql.join(ids)})`] : [];
  return anyHolds([...isInOwn, defaultWalletOfCurrenciesSql(eb, currencies)]);
};
