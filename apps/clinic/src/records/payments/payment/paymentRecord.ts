import type { CurrencyRate } from '@quorvelane/domain/currencies';
import type { StoredRow } from '@quorvelane/domain/tables';
import { changesSince } from '#/components/forms/changesSince';
import { type ColumnValues, type Complete, storedColumns } from '#/library/data/storedColumns';
import { withWalletKey } from '#/records/money/wallets/walletKeys';
import { handedOverOf, type PaidRow, stillAskedOf } from '../handedOver';
import { PAYMENT_COLUMNS, type PatientTransactionValues } from './submitPatientTransaction';

/** A payment or a deposit of credit as lists of money have it. */
export type PaymentRow = PaidRow &
  Pick<StoredRow<'transactions'>, 'id' | 'treatment_id' | 'notes' | 'due_at' | 'created_at' | 'wallet_id'> & {
    /** What is still asked for of a payment that is only promised. */
    asked_amount?: number | null;
  };

/** The values of the payment form. */
export type PaymentRecord = ColumnValues<typeof PAYMENT_COLUMNS> & {
  id?: string;
  created_at?: string | null;
  rate?: CurrencyRate | null;
  wallet_key?: string | null;
};

/** Fields that the form shows read-only, or not at all. */
export type ReadOnlyFields = Partial<Record<keyof PaymentRecord, 'readOnly' | 'hidden'>>;

/**
 * The form's values for a stored payment: the amount as it was handed over, or is still asked for, and the rate at which
 * it was converted.
 * `paid_at` is not filled in: correcting a promised payment must not book it as received.
 */
export const toPaymentRecord = (row: PaymentRow): Complete<PaymentRecord> => {
  const handedOver = handedOverOf(row);
  return {
    id: row.id,
    created_at: row.created_at,
    amount: stillAskedOf(row, handedOver?.amount ?? row.amount ?? 0),
    currency: handedOver?.currency ?? row.currency ?? '',
    treatment_id: row.treatment_id ?? '',
    notes: row.notes || undefined,
    due_at: row.due_at || undefined,
    paid_at: row.paid_at || undefined,
    rate: handedOver?.rate ?? null,
    wallet_key: withWalletKey(row).wallet_key,
  };
};

/** The rate at which a payment was converted, as long as its currency and treatment are unchanged. */
export const keptRate = (opened: PaymentRecord, { currency, treatment_id }: PaymentRecord) =>
  currency === opened.currency && treatment_id === opened.treatment_id ? opened.rate : null;

const CENT = 0.01;

/**
 * Adjusts the rate when a payment comes within a cent of what is left to pay, so that it pays the treatment off.
 * Otherwise rounding would leave a remainder that is too small to be paid.
 */
export const settlingRate = (rate: CurrencyRate, amount: number, remaining: number): CurrencyRate =>
  remaining > 0 && amount > 0 && Math.abs(remaining / rate.buy_rate - amount) < CENT
    ? { ...rate, buy_rate: remaining / amount }
    : rate;

/** The values that the form has changed; all of them for a new payment. */
export const paymentChanges = (record: PaymentRecord, opened: PaymentRecord): PatientTransactionValues => {
  const written = (values: PaymentRecord): PatientTransactionValues => ({
    ...storedColumns(PAYMENT_COLUMNS, values),
    wallet_key: values.wallet_key,
  });
  // Once a promise is paid, it is what was paid, and no longer the whole that was promised.
  const isPaidNow = !opened.paid_at && Boolean(record.paid_at);
  const known = isPaidNow ? { ...opened, amount: undefined } : opened;
  return {
    // Saved together if one of them has changed: only all three say what the payment is worth.
    ...changesSince(opened.id ? written(known) : {}, written(record), [['amount', 'currency', 'treatment_id']]),
    id: opened.id,
    rate: keptRate(opened, record),
  };
};
