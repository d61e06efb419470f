import type { StoredRow } from '@quorvelane/domain/tables';
import { isOfKind, WALLET_TRANSFER_IN_KINDS, WALLET_TRANSFER_OUT_KINDS } from '@quorvelane/domain/transactionKinds';
import { RefusalCode, type UploadChange } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft, DraftedRow } from './draft.ts';
import { Refusal } from './Refusal.ts';

/** A transfer between wallets is two rows, what left the one and what came into the other. */
type Leg = StoredRow<'transactions'>;
type Transfer = { transfer_group_id: string; organization_id: string | null };
type Touched = { transfer: Transfer; change: UploadChange };

const isOut = ({ kind }: Leg) => isOfKind(WALLET_TRANSFER_OUT_KINDS, kind);
const isIn = ({ kind }: Leg) => isOfKind(WALLET_TRANSFER_IN_KINDS, kind);

const transferOf = ({ table, before, after }: DraftedRow): Transfer | undefined => {
  const row = (before ?? after) as Leg | undefined;
  if (!row) return undefined;
  const { organization_id, transfer_group_id: id, kind } = row;
  if (table === 'transactions' && id) return { transfer_group_id: id, organization_id };
  const isDeleted = table === 'payment_groups' && (kind as string | null) === 'wallet_transfer' && !after;
  return isDeleted ? { transfer_group_id: row.id, organization_id } : undefined;
};

const touchedTransfers = (draft: Draft): Touched[] => {
  const touched = new Map<string, Touched>();
  for (const drafted of draft.drafted) {
    const transfer = transferOf(drafted);
    if (transfer) touched.set(transfer.transfer_group_id, { transfer, change: drafted.change });
  }
  return [...touched.values()];
};

/** Each row of a transfer also notes the amount of the other one: when that changes, so does the note. */
const updateNoted = (draft: Draft, leg: Leg, { currency, amount, updated_at }: Leg, change: UploadChange) => {
  const table = 'transaction_other_currency_amounts';
  if (leg.currency === currency) return;
  for (const noted of draft.find(table, { transaction_id: leg.id, currency })) {
    if (noted.amount !== amount) draft.put(table, noted.id, { ...noted, amount, updated_at } as AnyRow, change);
  }
};

/**
 * A device may know only part of a transfer. What it did with that is applied to the rest: both rows are deleted, or
 * each row's note of the other's amount is updated.
 */
export const completeTransfers = (draft: Draft): void => {
  for (const { transfer, change } of touchedTransfers(draft)) {
    const id = transfer.transfer_group_id;
    const legs = draft.find('transactions', transfer);
    const payment = draft.get('payment_groups', id);
    if (payment && !payment.after) {
      for (const leg of legs) draft.put('transactions', leg.id, undefined, change);
      continue;
    }
    const [out, into] = [legs.find(isOut), legs.find(isIn)];
    if (!out || !into) continue;
    updateNoted(draft, out, into, change);
    updateNoted(draft, into, out, change);
  }
};

const HALF = 'لكل تحويل بين محفظتين طرفان: ما خرج وما دخل.';

const findFault = (draft: Draft, transfer: Transfer): string | undefined => {
  const stored = draft.findStored('transactions', transfer);
  const legs = draft.find('transactions', transfer);
  if (legs.length === 0) return undefined;
  if (stored.some(({ id }) => !draft.read('transactions', id))) return 'لا يُحذف أحد طرفي التحويل دون الآخر.';
  const [out, into] = [legs.find(isOut), legs.find(isIn)];
  if (!out || !into || legs.length > 2 || out.payment_group_id !== into.payment_group_id) {
    // A transfer of which the server has only a part can still be moved to another wallet.
    return legs.length > stored.length ? HALF : undefined;
  }
  if (stored.some(({ id, currency }) => draft.read('transactions', id)?.currency !== currency)) {
    return 'لا يمكن تغيير عملة التحويل؛ احذفه وسجّل تحويلًا جديدًا.';
  }
  const isUneven = out.currency === into.currency && out.amount !== into.amount;
  return isUneven ? 'ما يخرج من محفظة هو ما يدخل الأخرى بالعملة نفسها.' : undefined;
};

/** Refuses what would leave only one row of a transfer. */
export const judgeTransfers = (draft: Draft): void => {
  for (const { table, before, after, change } of draft.drafted) {
    if (table !== 'transactions' || before || !after || after.transfer_group_id) continue;
    const leg = after as unknown as Leg;
    if (isOut(leg) || isIn(leg)) throw new Refusal(RefusalCode.DoesNotFit, HALF, change);
  }
  for (const { transfer, change } of touchedTransfers(draft)) {
    const fault = findFault(draft, transfer);
    if (fault) throw new Refusal(RefusalCode.DoesNotFit, fault, change);
  }
};
