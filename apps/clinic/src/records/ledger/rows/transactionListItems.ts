import {
  isKnownTransactionKind,
  isOfKind,
  NEGATIVE_AMOUNT_KINDS,
  WALLET_TRANSFER_IN_KINDS,
  WALLET_TRANSFER_KINDS,
  WALLET_TRANSFER_OUT_KINDS,
  walletCurrencyOf,
} from '@quorvelane/domain/transactionKinds';
import { formatISO } from 'date-fns';
import { walletKeyOf } from '#/records/money/wallets/walletKeys';
import { amountAsPaid } from '../list/amountAsPaid';
import type { TransactionListRow } from '../list/TransactionListRow';

type Rows = readonly TransactionListRow[];
export type ShownAmount = { currency: string; amount: number };

export const isTransferLeg = (row: TransactionListRow) => isOfKind(WALLET_TRANSFER_KINDS, row.kind);

/** Not so transfers between wallets: no money leaves the clinic. */
export const isOutgoing = (row: TransactionListRow) => isOfKind(NEGATIVE_AMOUNT_KINDS, row.kind) && !isTransferLeg(row);

/** The amount that a row shows: what was handed over, with its sign. Null for kinds that only newer versions know. */
export const signedDisplayAmount = (row: TransactionListRow): ShownAmount | null => {
  if (!isKnownTransactionKind(row.kind)) return null;
  const { currency, amount } = amountAsPaid(row);
  return currency ? { currency, amount: Number(amount) * (isOutgoing(row) ? -1 : 1) } : null;
};

/** Consecutive rows of the same payment group, shown as one entry. */
export type PaymentGroupBlock = {
  id: string;
  kind: TransactionListRow['group_kind'];
  notes: string | null;
  paidAt: string | null;
  createdByMemberId: string | null;
  rows: Rows;
  totals: readonly ShownAmount[];
  /** The total, if all rows have the same currency. */
  total: ShownAmount | null;
  /** Whether the payment has rows that are not shown here. */
  isPartial: boolean;
};

const recordedAt = ({ created_at }: TransactionListRow) => (created_at ? Date.parse(created_at) : Infinity);

/** The date of a payment group: that of the row that was recorded first. */
export const paymentDateOf = (rows: Rows): string | null => {
  const paid = rows.flatMap((row) => (row.paid_at ? [{ ...row, paid_at: row.paid_at }] : []));
  const [first] = paid.sort(
    (one, other) =>
      // Compared first, because Infinity - Infinity is NaN.
      (recordedAt(one) === recordedAt(other) ? 0 : recordedAt(one) - recordedAt(other)) ||
      Date.parse(one.paid_at) - Date.parse(other.paid_at) ||
      (one.id < other.id ? -1 : 1),
  );
  return first?.paid_at ?? null;
};

/** The totals of rows, by currency. */
export const addUp = (rows: Rows): ShownAmount[] => {
  const sums = new Map<string, number>();
  for (const row of rows) {
    const shown = signedDisplayAmount(row);
    if (shown) sums.set(shown.currency, (sums.get(shown.currency) ?? 0) + shown.amount);
  }
  return Array.from(sums, ([currency, amount]) => ({ currency, amount }));
};

/** The value that all rows have in common; undefined if they differ. */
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

/** A day as "2026-12-25", or null for unpaid rows. */
type Day = string | null;

export type TransactionListEntry =
  | { type: 'header'; key: string; day: Day; count: number }
  /** `isOdd` shades every other entry of a day. */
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
    // Other rows may be between those of a payment, which then has several entries.
    if (blocks.has(key)) key += `|${first.id}`;
    blocks.add(key);
    return [{ type: 'group', key, isOdd: isOdd(), group: toBlock(id, run, first) }];
  });
};

/** The calendar day in local time, as "2026-12-25". */
export const dayOf = (moment: string) => formatISO(new Date(moment), { representation: 'date' });

/** The key of the heading above unpaid rows. */
export const DUE_KEY = 'header:due';
/** The key of the heading that parts the money of the very patient who was searched for from all else that was found. */
export const OTHERS_KEY = 'header:others';

const daysOf = (rows: Rows, isDueClosed: boolean, part = ''): TransactionListEntry[] => {
  const days = new Map<Day, TransactionListRow[]>();
  for (const row of rows) {
    const day = row.paid_at ? dayOf(row.paid_at) : null;
    const known = days.get(day);
    if (known) known.push(row);
    else days.set(day, [row]);
  }
  return Array.from(days, ([day, ofDay]): TransactionListEntry[] => {
    const bucket = part + (day ?? 'due');
    const heading = { type: 'header', key: `header:${bucket}`, day, count: ofDay.length } as const;
    return isDueClosed && !day ? [heading] : [heading, ...entriesOf(bucket, ofDay)];
  }).flat();
};

/**
 * The entries of a list of transactions, in the order of the rows; with `isByDay`, under a heading for each day. With
 * `isDueClosed`, unpaid rows are only counted in their heading.
 */
export const buildTransactionListItems = (
  rows: Rows,
  isByDay: boolean,
  isDueClosed = false,
): TransactionListEntry[] => {
  if (!isByDay) return entriesOf('', rows);
  const others = rows.filter(({ isExact }) => !isExact);
  if (others.length === rows.length || others.length === 0) return daysOf(rows, isDueClosed);
  return [
    ...daysOf(
      rows.filter(({ isExact }) => isExact),
      isDueClosed,
    ),
    { type: 'header', key: OTHERS_KEY, day: null, count: others.length },
    ...daysOf(others, isDueClosed, 'others|'),
  ];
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

/** The two sides of a transfer, even if the list has only one of its rows. */
export const transferSidesOf = (rows: Rows, counterparts: ReadonlyMap<string, TransferCounterpart>) => {
  const out = rows.find(({ kind }) => isOfKind(WALLET_TRANSFER_OUT_KINDS, kind));
  const into = rows.find(({ kind }) => isOfKind(WALLET_TRANSFER_IN_KINDS, kind));
  const otherOf = (leg: TransactionListRow | undefined) => leg && counterparts.get(leg.id);
  return { from: toSide(out ?? otherOf(into)), to: toSide(into ?? otherOf(out)) };
};

/**
 * Where a payment shows its wallet: once, that of the row in `header`, or with each row. Default wallets of different
 * currencies need no label, since the amounts show the currency.
 */
export const paymentWalletDisplay = (rows: Rows): { header: TransactionListRow | null; perRow: boolean } => {
  const isOne = sharedBy(rows, (row) => walletKeyOf(row.wallet_id, walletCurrencyOf(row) ?? '')) !== undefined;
  return { header: (isOne && rows[0]) || null, perRow: !isOne && rows.some(({ wallet_id }) => wallet_id) };
};
