import { PRICE_CURRENCY_KINDS } from '@quorvelane/domain/transactionKinds';
import type { StoredValue } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Misfit } from './appointmentPairs.ts';
import type { Draft } from './draft.ts';

/** A treatment's new price in another currency than the one in which somebody has paid meanwhile. */
export const findPaidPrice = (draft: Draft, stored: AnyRow, { currency }: Record<string, StoredValue>): Misfit[] => {
  if (currency === undefined || !stored.currency || currency === stored.currency) return [];
  const isPaid = draft
    .find('transactions', { treatment_id: stored.id })
    // The answer must not tell of payments that the sender can't read.
    .some(
      ({ id, kind }) =>
        PRICE_CURRENCY_KINDS.some((paying) => paying === kind) &&
        draft.unseenOf('transactions', id, ['currency']).length === 0,
    );
  const reason = 'سُجّلت دفعة لهذه المعالجة في هذه الأثناء، فبقي سعرها كما كان.';
  return isPaid ? [{ reason, columns: ['amount', 'currency'] }] : [];
};
