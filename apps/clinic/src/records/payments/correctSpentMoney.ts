import { roundToCents } from '@quorvelane/domain/currencies';
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { assertKeepsPaymentCurrency, getEnteredCurrency, writeEnteredAmount } from '../money/paymentGroups';
import { resolveWalletIdForWrite } from '../money/wallets/resolveWalletIdForWrite';
import { updateTransaction } from './payment/transactionEdits';

type Row = StoredRow<'transactions'>;

type Correction = {
  /** Missing columns keep their stored value. The amount may be in the row's currency, or in the one handed over. */
  columns: Partial<Row>;
  /** The row's new currency. */
  currency: string;
  /** Undefined keeps the stored wallet. */
  walletKey: string | null | undefined;
};

/**
 * Whether a correction leaves the money in its currency. A treatment that was since priced in another currency doesn't
 * change it: otherwise 100 dollars would become 100 pounds. Nor does an amount that is given as it was handed over.
 */
export const keepsCurrency = (stored: Row, { treatment_id, currency }: Partial<Row>): boolean =>
  !!stored.currency &&
  (treatment_id === undefined || treatment_id === stored.treatment_id) &&
  (currency === undefined || currency === stored.currency || currency === stored.preferred_display_currency);

/**
 * Corrects what the clinic paid. If another currency was handed over, both amounts follow, at the payment's own rate.
 * Returns the new wallet's id, or undefined where the wallet stays.
 */
export const correctSpentMoney = async (
  db: Kysely<ClinicDatabase>,
  stored: Row,
  { columns, currency, walletKey }: Correction,
): Promise<string | null | undefined> => {
  const { id, currency: before, preferred_display_currency: handedOver } = stored;
  const entered = await getEnteredCurrency(db, id, currency);
  const isAsHandedOver = entered !== null && columns.currency === entered.currency;
  const exact = isAsHandedOver ? (columns.amount ?? 0) * entered.rate : columns.amount;
  const amount = exact && roundToCents(exact);
  // A new amount without a rate, as after a correction to 0, is in the row's own currency.
  const isStillForeign = currency === before && (entered !== null || amount === undefined);
  const preferred_display_currency = isStillForeign ? handedOver : null;
  const walletCurrency = walletCurrencyOf({ ...stored, currency, preferred_display_currency });
  await assertKeepsPaymentCurrency(db, id, walletCurrency);
  const walletId = await resolveWalletIdForWrite(db, { walletKey, walletCurrency, transactionId: id });
  const now = new Date().toISOString();
  const changes = {
    ...columns,
    ...(amount !== undefined && { amount }),
    ...(walletId !== undefined && { wallet_id: walletId }),
    currency,
    preferred_display_currency,
    updated_at: now,
  };
  await db.transaction().execute(async (transaction) => {
    await updateTransaction(transaction, stored, changes as Partial<Row>);
    if (entered && amount !== undefined) await writeEnteredAmount(transaction, id, entered, exact ?? 0, now);
  });
  return walletId;
};
