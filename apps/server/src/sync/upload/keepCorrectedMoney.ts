import type { StoredRow } from '@quorvelane/domain/tables';
import { isOfKind, PRICE_CURRENCY_KINDS, walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft, DraftedRow } from './draft.ts';

type Payment = StoredRow<'transactions'>;
type OtherAmount = StoredRow<'transaction_other_currency_amounts'>;
type Money = Pick<Payment, 'amount'> & { currency: string | null };

const AMOUNTS = 'transaction_other_currency_amounts';

const isSame = (one: Partial<Money>, other: Partial<Money>) =>
  one.amount === other.amount && one.currency === other.currency;

/** What was handed over. Of several amounts in a currency, the one that was updated last counts, as on devices. */
const handedOver = (payment: Payment, amounts: readonly OtherAmount[]): Money | undefined => {
  const currency = walletCurrencyOf(payment);
  if (currency === payment.currency) return payment;
  const inCurrency = amounts.filter((row) => row.currency === currency);
  return inCurrency.sort((a, b) => ((a.updated_at ?? '') < (b.updated_at ?? '') ? 1 : -1))[0];
};

/** The drafted amounts in other currencies, by their payment: undefined for those that were deleted before. */
type Amounts = ReadonlyMap<unknown, readonly DraftedRow[]>;

const keepIn = (draft: Draft, { id, before, after, change }: DraftedRow, amounts: Amounts): void => {
  if (!before || !after || !isOfKind(PRICE_CURRENCY_KINDS, after.kind) || before.treatment_id === after.treatment_id) {
    return;
  }
  const changed = amounts.get(id) ?? [];
  const sentAmounts = changed.flatMap((row) => row.after ?? []) as unknown as OtherAmount[];
  const sent = handedOver(after as unknown as Payment, sentAmounts);
  const stored = handedOver(before as unknown as Payment, draft.findStored(AMOUNTS, { transaction_id: id }));
  if (!sent || !stored || isSame(sent, stored)) return;
  // Of a deleted amount that the server no longer has, nobody can tell whose it was: a form changes one payment.
  const gone = amounts.get(undefined) ?? [];
  const isKnown = ({ change: { previous } }: Pick<DraftedRow, 'change'>) => previous && isSame(previous, sent);
  if (!isKnown({ change }) && !changed.some(isKnown) && !gone.some(isKnown)) return;

  const { amount, currency } = stored;
  draft.put('transactions', id, { ...after, amount, currency, preferred_display_currency: null } as AnyRow, change);
  for (const row of changed) draft.put(AMOUNTS, row.id, row.before, row.change);
};

/**
 * Whoever moves a payment to a treatment in another currency sends it converted, as they knew it. If a colleague has
 * corrected it meanwhile, that amount stays the one that was handed over; `restatePayment` converts it.
 */
export const keepCorrectedMoney = (draft: Draft): void => {
  const drafted = [...draft.drafted];
  // Sorted once: a payment may be for thousands of treatments.
  const amounts = new Map<unknown, DraftedRow[]>();
  for (const row of drafted) {
    if (row.table !== AMOUNTS) continue;
    const payment = (row.after ?? row.before)?.transaction_id;
    const known = amounts.get(payment) ?? [];
    amounts.set(payment, known);
    known.push(row);
  }
  for (const row of drafted) if (row.table === 'transactions') keepIn(draft, row, amounts);
};
