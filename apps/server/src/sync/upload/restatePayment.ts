import type { StoredRow } from '@quorvelane/domain/tables';
import { isOfKind, PRICE_CURRENCY_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Rows } from '../../store/rows.ts';
import { stableIdBeside } from '../../store/stableId.ts';
import type { RowChange } from '../applyChange.ts';
import { makeConverter } from '../makeConverter.ts';
import type { Draft } from './draft.ts';

/**
 * A payment counts in the currency of its treatment. If that got a price in another currency before the payment
 * arrived, the payment is stored as one that was received in a foreign currency.
 */
export const restatePayment = (rows: Rows, draft: Draft, change: RowChange): RowChange[] => {
  const payment = change.row as Partial<StoredRow<'transactions'>> | null;
  const isPayment = change.table === 'transactions' && isOfKind(PRICE_CURRENCY_KINDS, payment?.kind);
  if (!isPayment || !payment?.treatment_id || !payment.amount || !payment.currency) return [change];
  const { currency: from, amount, preferred_display_currency: received } = payment;
  const to = draft.read('treatments', payment.treatment_id)?.currency;
  if (!to || to === from) return [change];

  const restated = (row: Partial<StoredRow<'transactions'>>): RowChange => ({
    ...change,
    row: { ...payment, ...row, currency: to } as RowChange['row'],
  });
  const table = 'transaction_other_currency_amounts';
  const [entered] = received === to ? draft.find(table, { transaction_id: change.id, currency: to }) : [];
  if (entered) return [restated({ amount: entered.amount, preferred_display_currency: null })];

  const at = payment.paid_at ?? new Date().toISOString();
  const worth = makeConverter(rows)(payment.organization_id ?? '', amount, from, to, at);
  if (worth === null) return [change];
  if (received) return [restated({ amount: worth })];
  const times = { created_at: payment.created_at, updated_at: payment.updated_at };
  const [known] = draft.find(table, { transaction_id: change.id, currency: from });
  const beside = { transaction_id: change.id, currency: from, amount, ...times };
  return [
    restated({ amount: worth, preferred_display_currency: from }),
    { table, id: known?.id ?? stableIdBeside(change.id, table, from), row: beside as RowChange['row'] },
  ];
};
