import type { StoredRow } from '@quorvelane/domain/tables';
import { isOfKind, PRICE_CURRENCY_KINDS, walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import { stableIdBeside } from '../../store/stableId.ts';
import type { RowChange } from '../applyChange.ts';
import type { makeConverter } from '../makeConverter.ts';
import type { Draft, DraftedRow } from './draft.ts';

type Payment = Partial<StoredRow<'transactions'>>;

/**
 * What a corrected payment keeps. Its device didn't know that a colleague has moved it to a treatment in another currency:
 * the money that was handed over stays the same, and in its wallet.
 */
const keptOf = ({ before, change }: DraftedRow): Payment => {
  const stored = before as StoredRow<'transactions'> | undefined;
  const sent = change.value ?? {};
  if (!stored || 'preferred_display_currency' in sent) return {};
  const received = walletCurrencyOf(stored) as Payment['preferred_display_currency'];
  return { preferred_display_currency: received, ...(!('wallet_id' in sent) && { wallet_id: stored.wallet_id }) };
};

/**
 * A payment counts in the currency of its treatment. If that got a price in another currency before the payment
 * arrived, the payment is stored as one that was received in a foreign currency.
 */
export const restatePayment = (
  convert: ReturnType<typeof makeConverter>,
  draft: Draft,
  change: RowChange,
  drafted: DraftedRow,
): RowChange[] => {
  const sent = change.row as Payment | null;
  const isPayment = change.table === 'transactions' && isOfKind(PRICE_CURRENCY_KINDS, sent?.kind);
  if (!isPayment || !sent?.treatment_id || !sent.amount || !sent.currency) return [change];
  const to = draft.read('treatments', sent.treatment_id)?.currency;
  if (!to || to === sent.currency) return [change];

  const payment = { ...sent, ...keptOf(drafted) };
  const { currency: from, amount } = sent;
  const received = payment.preferred_display_currency ?? from;
  const restated = (row: Payment): RowChange => ({
    ...change,
    row: { ...payment, ...row, currency: to } as RowChange['row'],
  });
  const table = 'transaction_other_currency_amounts';
  const [entered] = received === to ? draft.find(table, { transaction_id: change.id, currency: to }) : [];
  if (entered) return [restated({ amount: entered.amount, preferred_display_currency: null })];

  const at = payment.paid_at ?? new Date().toISOString();
  const worth = convert(payment.organization_id ?? '', amount, from, to, at);
  if (worth === null) return [change];
  if (received !== from) {
    return [restated({ amount: worth, preferred_display_currency: received === to ? null : received })];
  }
  const times = { created_at: payment.created_at, updated_at: payment.updated_at };
  const [known] = draft.find(table, { transaction_id: change.id, currency: from });
  const beside = { transaction_id: change.id, currency: from, amount, ...times };
  return [
    restated({ amount: worth, preferred_display_currency: from }),
    { table, id: known?.id ?? stableIdBeside(change.id, table, from), row: beside as RowChange['row'] },
  ];
};
