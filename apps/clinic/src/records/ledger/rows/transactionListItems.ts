import {
  BALANCE_SHORTFALL_KINDS,
  isKnownTransactionKind,
  isOfKind,
  MEMBER_PAYMENT_KINDS,
  ORG_EXPENSE_KINDS,
  WALLET_TRANSFER_IN_KINDS,
  WALLET_TRANSFER_KINDS,
  WALLET_TRANSFER_OUT_KINDS,
  walletCurrencyOf,
} from '@quorvelane/domain/transactionKinds';
import { formatISO } from 'date-fns';
import { walletKeyOf } from '#/records/money/wallets/walletKeys';
import { handedOver } from '../list/handedOver';
import type { TransactionListRow } from '../list/TransactionListRow';

type Rows = readonly TransactionListRow[];
export type ShownAmount = { currency: string; amount: number };

/** Credit that is applied to a treatment counts as received, and a transfer takes nothing from the clinic. */
const OUTGOING_KINDS = [...ORG_EXPENSE_KINDS, ...MEMBER_PAYMENT_KINDS, ...BALANCE_SHORTFALL_KINDS];

export const isOutgoing = (row: TransactionListRow) => isOfKind(OUTGOING_KINDS, row.kind);

/** What a row shows: the money that was handed over, with its sign. Null for a kind that a newer version has made. */
export const signedDisplayAmount = (row: TransactionListRow): ShownAmount | null => {
  if (!isKnownTransactionKind(row.kind)) return null;
  const { currency, amount } = handedOver(row);
  return currency ? { currency, amount: Number(amount) * (isOutgoing(row) ? -1 : 1) } : null;
};

/** Rows of one payment that follow each other, shown as one. */
export type PaymentGroupBlock = {
  id: string;
  kind: TransactionListRow['group_kind'];
  notes: string | null;
  paidAt: string | null;
  createdByMemberId: string | null;
  rows: Rows;
  totals: readonly ShownAmount[];
  /** Where all of it is in one currency. */
  total: ShownAmount | null;
  /** Whether the payment has rows that are not shown here. */
  isPartial: boolean;
};

const recordedAt = ({ created_at }: TransactionListRow) => (created_at ? Date.parse(created_at) : Infinity);

/** A payment's date is that of the row which was recorded first. */
export const paymentDateOf = (rows: Rows): string | null => {
  const paid = rows.flatMap((row) => (row.paid_at ? [{ ...row, paid_at: row.paid_at }] : []));
  const [first] = paid.sort(
    (one, other) =>
      // Two that were never recorded would differ by NaN.
      (recordedAt(one) === recordedAt(other) ? 0 : recordedAt(one) - recordedAt(other)) ||
      Date.parse(one.paid_at) - Date.parse(other.paid_at) ||
      (one.id < other.id ? -1 : 1),
  );
  return first?.paid_at ?? null;
};

/** What rows come to, in each of their currencies. */
export const addUp = (rows: Rows): ShownAmount[] => {
  const sums = new Map<string, number>();
  for (const row of rows) {
    const shown = signedDisplayAmount(row);
    if (shown) sums.set(shown.currency, (sums.get(shown.currency) ?? 0) + shown.amount);
  }
  return Array.from(sums, ([currency, amount]) => ({ currency, amount }));
};

export const isTransferLeg = (row: TransactionListRow) => isOfKind(WALLET_TRANSFER_KINDS, row.kind);

/** What all of the rows have in common; undefined where they differ. */
export const sharedBy = <Value>(rows: Rows, read: (row: TransactionListRow) => Value): Value | undefined => {
  const [first, ...others] = rows.map(read);
  return others.every((value) => value === first) ? first : undefined;
};

const toBlock = (id: string, rows: Rows, first: TransactionListRow): PaymentGroupBlock => {
  const totals = addUp(rows);
  const [total = null, ...more] = totals;
  return {
    id,
    kind: first.group_kind,
    notes: first.group_notes?.trim() ? first.group_notes : null,
    paidAt: paymentDateOf(rows),
    createdByMemberId:
      first.group_created_by_member_id ?? sharedBy(rows, ({ created_by_member_id }) => created_by_member_id) ?? null,
    rows,
    totals,
    total: more.length === 0 ? total : null,
    isPartial: (first.group_row_count ?? 0) > rows.length,
  };
};

/** A day, or null for what is only due. */
type Day = string | null;

export type TransactionListEntry =
  | { type: 'header'; key: string; day: Day; count: number }
  /** Every other one of a day is shaded. */
  | { type: 'item'; key: string; isOdd: boolean; item: TransactionListRow }
  | { type: 'group'; key: string; isOdd: boolean; group: PaymentGroupBlock };

const runsOf = (rows: Rows): TransactionListRow[][] => {
  const runs: TransactionListRow[][] = [];
  for (const row of rows) {
    const last = runs.at(-1);
    if (row.payment_group_id && last?.[0]?.payment_group_id === row.payment_group_id) last.push(row);
    else runs.push([row]);
  }
  return runs;
};

const entriesOf = (bucket: string, rows: Rows): TransactionListEntry[] => {
  const blocks = new Set<string>();
  let count = 0;
  const isOdd = () => count++ % 2 === 1;
  return runsOf(rows).flatMap((run): TransactionListEntry[] => {
    const [first] = run;
    const id = first?.payment_group_id;
    const isBlock = id && (run.length > 1 || first.group_notes?.trim() || isTransferLeg(first));
    if (!isBlock) return run.map((item) => ({ type: 'item', key: item.id, isOdd: isOdd(), item }));
    let key = `group:${bucket}|${id}`;
    // Another row may stand between those of a payment.
    if (blocks.has(key)) key += `|${first.id}`;
    blocks.add(key);
    return [{ type: 'group', key, isOdd: isOdd(), group: toBlock(id, run, first) }];
  });
};

/** The device's own calendar day, as "2026-12-25". */
export const dayOf = (moment: string) => formatISO(new Date(moment), { representation: 'date' });

/** The heading of what is not paid yet. */
export const DUE_KEY = 'header:due';

/**
 * What a list of money rows consists of, in the order of the rows; by day, each day under its heading. Of what is only
 * due, a list may show no more than the heading.
 */
export const buildTransactionListItems = (
  rows: Rows,
  isByDay: boolean,
  isDueClosed = false,
): TransactionListEntry[] => {
  if (!isByDay) return entriesOf('', rows);
  const days = new Map<Day, TransactionListRow[]>();
  for (const row of rows) {
    const day = row.paid_at ? dayOf(row.paid_at) : null;
    const known = days.get(day);
    if (known) known.push(row);
    else days.set(day, [row]);
  }
  return Array.from(days, ([day, ofDay]): TransactionListEntry[] => {
    const bucket = day ?? 'due';
    const heading = { type: 'header', key: day ? `header:${day}` : DUE_KEY, day, count: ofDay.length } as const;
    return isDueClosed && !day ? [heading] : [heading, ...entriesOf(bucket, ofDay)];
  }).flat();
};

/** The other leg of a transfer, which the list may not have. */
export type TransferCounterpart = Pick<TransactionListRow, 'id' | 'wallet_id' | 'wallet_name' | 'currency' | 'amount'>;

export type TransferSide = {
  legId: string;
  walletId: string | null;
  walletName: string | null;
  currency: string;
  amount: number;
};

const toSide = (leg: TransferCounterpart | undefined): TransferSide | null =>
  leg?.currency && leg.amount !== null
    ? {
        legId: leg.id,
        walletId: leg.wallet_id,
        walletName: leg.wallet_name,
        currency: leg.currency,
        amount: Math.abs(leg.amount),
      }
    : null;

/** Where a transfer's money came from and went, also if the list has only one of its legs. */
export const transferSidesOf = (rows: Rows, counterparts: ReadonlyMap<string, TransferCounterpart>) => {
  const out = rows.find(({ kind }) => isOfKind(WALLET_TRANSFER_OUT_KINDS, kind));
  const into = rows.find(({ kind }) => isOfKind(WALLET_TRANSFER_IN_KINDS, kind));
  const otherOf = (leg: TransactionListRow | undefined) => leg && counterparts.get(leg.id);
  return { from: toSide(out ?? otherOf(into)), to: toSide(into ?? otherOf(out)) };
};

/**
 * Where a payment names its wallet: once, from the row in `header`, or with each row. Between the wallets that currencies
 * have by themselves the amounts tell.
 */
export const paymentWalletDisplay = (rows: Rows): { header: TransactionListRow | null; perRow: boolean } => {
  const isOne = sharedBy(rows, (row) => walletKeyOf(row.wallet_id, walletCurrencyOf(row) ?? '')) !== undefined;
  return { header: (isOne && rows[0]) || null, perRow: !isOne && rows.some(({ wallet_id }) => wallet_id) };
};
