import type { CurrencyRate } from '@quorvelane/domain/currencies';
import type { StoredRow } from '@quorvelane/domain/tables';
import { changesSince } from '#/components/forms/changesSince';
import { type ColumnValues, type Complete, storedColumns } from '#/library/data/storedColumns';
import { withWalletKey } from '#/records/money/wallets/walletKeys';
import { PAYMENT_COLUMNS, type PatientTransactionValues } from './submitPatientTransaction';

/** A payment or a deposit of credit as lists of money have it. */
export type PaymentRow = Pick<
  StoredRow<'transactions'>,
  | 'id'
  | 'kind'
  | 'amount'
  | 'currency'
  | 'preferred_display_currency'
  | 'treatment_id'
  | 'notes'
  | 'due_at'
  | 'paid_at'
  | 'created_at'
  | 'wallet_id'
> & { other_currency_amounts: readonly { currency: string | null; amount: number | null }[] };

/** The values of the payment form. */
export type PaymentRecord = ColumnValues<typeof PAYMENT_COLUMNS> & {
  id?: string;
  created_at?: string | null;
  rate?: CurrencyRate | null;
  wallet_key?: string | null;
};

/** Fields that the form shows read-only, or not at all. */
export type ReadOnlyFields = Partial<Record<keyof PaymentRecord, 'readOnly' | 'hidden'>>;

/** The amount handed over, if that was in another currency than the row's own. */
const receivedOf = ({ currency, preferred_display_currency: received, other_currency_amounts }: PaymentRow) => {
  if (!received || received === currency) return undefined;
  const entered = other_currency_amounts.find((other) => other.currency === received && other.amount !== null);
  return entered?.amount ? { amount: entered.amount, currency: received } : undefined;
};

/** The form's values for a stored payment: the amount as it was handed over, and the rate at which it was converted. */
export const toPaymentRecord = (row: PaymentRow, now: string): Complete<PaymentRecord> => {
  const received = receivedOf(row);
  const amount = row.amount ?? 0;
  const rate = received && amount / received.amount;
  return {
    id: row.id,
    created_at: row.created_at,
    amount: received?.amount ?? amount,
    currency: received?.currency ?? row.currency ?? '',
    treatment_id: row.treatment_id ?? '',
    notes: row.notes || undefined,
    due_at: row.due_at || undefined,
    paid_at: row.paid_at || now,
    rate: rate ? { buy_rate: rate, sell_rate: rate, timestamp: new Date(row.paid_at || now) } : null,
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
export const paymentChanges = (
  record: PaymentRecord,
  opened: PaymentRecord,
  stored: Pick<PaymentRow, 'paid_at'> | null,
): PatientTransactionValues => {
  const written = (values: PaymentRecord): PatientTransactionValues => ({
    ...storedColumns(PAYMENT_COLUMNS, values),
    wallet_key: values.wallet_key,
  });
  // The form fills in today as `paid_at` of an unpaid payment. That counts as a change, so saving marks it as paid.
  const before = opened.id ? written({ ...opened, paid_at: stored ? stored.paid_at : opened.paid_at }) : {};
  return {
    // Saved together if one of them has changed: only all three say what the payment is worth.
    ...changesSince(before, written(record), [['amount', 'currency', 'treatment_id']]),
    id: opened.id,
    rate: keptRate(opened, record),
  };
};
