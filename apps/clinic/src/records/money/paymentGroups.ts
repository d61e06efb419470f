import { roundAmount } from '@quorvelane/domain/currencies';
import type { Enum } from '@quorvelane/domain/enums';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { RECEIVED_CURRENCY_KINDS, walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { impossible } from '#/library/lists/paging/impossible';
import { UserFacingError } from '#/utils/UserFacingError';
import { replaceEnteredAmount } from './enteredAmounts';

type Db = Kysely<ClinicDatabase>;

/** A row of `payment_groups`: one payment that consists of several rows of `transactions`. */
export type PaymentGroup = {
  id: string;
  organizationId: string;
  kind: Enum<'payment_group_kind'>;
  notes: string | null | undefined;
  createdByMemberId: string | null;
  nowIso: string;
};

/** Call it within the database transaction that writes the payment's rows, before them. */
export const insertPaymentGroup = async (
  db: Db,
  { id, organizationId, kind, notes, createdByMemberId, nowIso }: PaymentGroup,
): Promise<void> => {
  if (!organizationId) throw new Error('payment group without an organization');
  await db
    .insertInto('payment_groups')
    .values({
      id,
      organization_id: organizationId,
      kind,
      notes: notes?.trim() || null,
      created_by_member_id: createdByMemberId,
      created_at: nowIso,
      updated_at: nowIso,
    })
    .execute();
};

/** Inserts the group unless it exists, for payments that are written in several steps. */
export const ensurePaymentGroup = async (db: Db, group: PaymentGroup): Promise<void> => {
  const known = await db.selectFrom('payment_groups').where('id', '=', group.id).select('id').executeTakeFirst();
  if (!known) await insertPaymentGroup(db, group);
};

export type PaidCurrencies = {
  /** The currency of the treatment or other item that is paid for. */
  currency: string;
  /** The currency in which the payment was made, if it is another one. */
  enteredCurrency?: string;
};

/** Throws if the rows of a payment were paid in different currencies. */
export const assertOnePaymentCurrency = (rows: readonly PaidCurrencies[]) => {
  const currencies = new Set(rows.map(({ currency, enteredCurrency }) => enteredCurrency || currency));
  if (currencies.size > 1) {
    throw new Error(`a payment's rows must share one payment currency (got ${[...currencies].join(', ')})`);
  }
};

/** Another row of the same payment group. */
export const createBuildPaymentSiblingQuery = (transactionId: string | null | undefined) => (db: Db) =>
  db
    .selectFrom('transactions as sibling')
    .select(['sibling.kind', 'sibling.currency', 'sibling.preferred_display_currency'])
    .$if(!transactionId, (query) => query.where(impossible))
    .$if(!!transactionId, (query) =>
      query
        .where('sibling.payment_group_id', '=', (row) =>
          row
            .selectFrom('transactions')
            .select('transactions.payment_group_id')
            .where('transactions.id', '=', transactionId as string),
        )
        .where('sibling.id', '!=', transactionId as string)
        .where('sibling.kind', 'in', RECEIVED_CURRENCY_KINDS),
    )
    .limit(1);

/** The currency in which the other rows of the payment were paid; null if there are no others. */
export const paymentCurrencyPinnedBySiblings = async (db: Db, transactionId: string): Promise<string | null> => {
  const sibling = await createBuildPaymentSiblingQuery(transactionId)(db).executeTakeFirst();
  return sibling ? walletCurrencyOf(sibling) : null;
};

export const PAYMENT_CURRENCY_LOCKED_ERROR =
  'تعذّر الحفظ: هذه المعاملة جزء من دفعة واحدة مع معاملات أخرى، ولا يمكن تغيير عملتها وحدها.';

/** Throws if a change would give one row of a payment another currency than the rest. */
export const assertKeepsPaymentCurrency = async (
  db: Db,
  transactionId: string,
  walletCurrency: string,
): Promise<void> => {
  const stored = await db
    .selectFrom('transactions')
    .where('id', '=', transactionId)
    .select(['kind', 'currency', 'preferred_display_currency'])
    .executeTakeFirst();
  // Rows that return and use credit may have had different currencies from the start.
  if (stored && walletCurrencyOf(stored) === walletCurrency) return;
  const pinned = await paymentCurrencyPinnedBySiblings(db, transactionId);
  if (pinned !== null && pinned !== walletCurrency) throw new UserFacingError(PAYMENT_CURRENCY_LOCKED_ERROR);
};

/** The currency in which a row was paid, and the value of one unit of it in the row's own currency. */
export type EnteredCurrency = { currency: string; rate: number };

/** Null for a row that was paid in its own currency, and for one whose own currency is being changed to `currency`. */
export const getEnteredCurrency = async (
  db: Db,
  transactionId: string,
  currency: string,
): Promise<EnteredCurrency | null> => {
  const row = await db
    .selectFrom('transactions')
    .where('id', '=', transactionId)
    .select(['amount', 'currency', 'preferred_display_currency as entered'])
    .executeTakeFirst();
  if (!row?.amount || !row.entered || row.entered === row.currency || row.currency !== currency) return null;
  const entered = await db
    .selectFrom('transaction_other_currency_amounts')
    .where('transaction_id', '=', transactionId)
    .where('currency', '=', row.entered)
    .orderBy('updated_at', 'desc')
    .orderBy('amount', 'desc')
    .select('amount')
    .limit(1)
    .executeTakeFirst();
  return entered?.amount ? { currency: row.entered, rate: row.amount / entered.amount } : null;
};

/** `getEnteredCurrency` for a row of a payment group; null for any other row. */
export const keptEnteredCurrency = async (
  db: Db,
  transactionId: string,
  currency: string,
): Promise<EnteredCurrency | null> => {
  const row = await db
    .selectFrom('transactions')
    .where('id', '=', transactionId)
    .select('payment_group_id')
    .executeTakeFirst();
  return row?.payment_group_id ? getEnteredCurrency(db, transactionId, currency) : null;
};

const ENTERED_DECIMALS = 6;

/** After a change of a row's amount, updates the amount as it was paid, at the rate of the payment. */
export const writeEnteredAmount = async (
  tx: Db,
  transactionId: string,
  { currency, rate }: EnteredCurrency,
  amount: number,
  nowIso: string,
): Promise<void> => {
  const entered = { currency, amount: roundAmount(amount / rate, ENTERED_DECIMALS) };
  await replaceEnteredAmount(tx, transactionId, entered, nowIso);
};
