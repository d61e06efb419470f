import type { Enum } from '@quorvelane/domain/enums';
import type { StoredRow } from '@quorvelane/domain/tables';
import {
  isOfKind,
  NEGATIVE_AMOUNT_KINDS,
  PATIENT_CREDIT_WITHDRAWAL_KINDS,
  type TransactionKind,
} from '@quorvelane/domain/transactionKinds';
import type { Currency, Draft } from './draft.ts';

export type MoneyRow = Partial<StoredRow<'transactions'>> & {
  kind: TransactionKind;
  amount: number;
  currency: Currency;
};

export type Payment = {
  at: string;
  /** The currency of the notes and coins; the rows themselves are in that of what they pay. */
  paidIn: Currency;
  recordedBy: string;
  notes?: string | null;
  walletId?: string | null;
};

/** A wallet's id, or the currency of the wallet that each currency has by itself. */
export type WalletKey = string;

const withSign = (kind: TransactionKind, amount: number) => (isOfKind(NEGATIVE_AMOUNT_KINDS, kind) ? -amount : amount);

/** Writes money down as the application does, and knows what lies in each wallet. */
export const makeCashBook = ({ add, convert, clinicId: organization_id }: Draft) => {
  const movements = new Map<WalletKey, { at: string; amount: number }[]>();
  const move = (wallet: WalletKey, at: string, amount: number) => {
    const known = movements.get(wallet);
    if (known) known.push({ at, amount });
    else movements.set(wallet, [{ at, amount }]);
  };

  const addRow = (
    row: MoneyRow,
    { at, paidIn, recordedBy, walletId = null }: Payment,
    payment_group_id: string | null,
  ): void => {
    const { kind, amount, currency } = row;
    const isConverted = paidIn !== currency;
    const received = isConverted ? convert(amount, currency, paidIn, at) : amount;
    const id = add('transactions', {
      organization_id,
      preferred_display_currency: isConverted ? paidIn : null,
      payment_group_id,
      wallet_id: walletId,
      created_by_member_id: recordedBy,
      paid_at: at,
      created_at: at,
      ...row,
    });
    if (isConverted) {
      const entered = { transaction_id: id, currency: paidIn, amount: received, created_at: at };
      add('transaction_other_currency_amounts', entered);
    }
    // A patient's credit was already counted when it was paid in.
    if (!isOfKind(PATIENT_CREDIT_WITHDRAWAL_KINDS, kind)) move(walletId ?? paidIn, at, withSign(kind, received));
  };

  const record = (row: MoneyRow, payment: Payment): void => {
    addRow({ notes: payment.notes ?? null, ...row }, payment, null);
  };

  /** The rows are held together by a group, which has the note. */
  const payTogether = (kind: Enum<'payment_group_kind'>, rows: readonly MoneyRow[], payment: Payment): void => {
    const { at, recordedBy, notes = null } = payment;
    const group = { organization_id, kind, notes, created_by_member_id: recordedBy, created_at: at };
    const groupId = add('payment_groups', group);
    for (const row of rows) addRow(row, payment, groupId);
  };

  /** The balance at that moment, and the lowest that it has been from then on. */
  const balancesFrom = (wallet: WalletKey, at: string) => {
    const own = movements.get(wallet) ?? [];
    // Where several move money at one moment, it comes in before it goes out.
    own.sort((a, b) => (a.at < b.at ? -1 : a.at > b.at ? 1 : b.amount - a.amount));
    let balance = 0;
    let then = 0;
    let lowest = Number.POSITIVE_INFINITY;
    for (const movement of own) {
      balance += movement.amount;
      if (movement.at <= at) then = balance;
      else lowest = Math.min(lowest, balance);
    }
    return { then, lowest: Math.min(then, lowest) };
  };

  return {
    record,
    payTogether,

    /** One payment for one thing or several. */
    pay: (kind: Enum<'payment_group_kind'>, rows: readonly MoneyRow[], payment: Payment): void => {
      const [first, ...others] = rows;
      if (others.length > 0) payTogether(kind, rows, payment);
      else if (first) record(first, payment);
    },

    /** Money that is still to come, or to be paid. */
    expect: (row: MoneyRow, { dueAt, at, recordedBy }: { dueAt: string; at: string; recordedBy: string }): void => {
      const written = { created_by_member_id: recordedBy, created_at: at };
      add('transactions', { organization_id, due_at: dueAt, ...written, ...row });
    },

    transfer: (
      from: { walletId: string | null; amount: number; currency: Currency },
      to: { walletId: string | null; currency: Currency },
      { at, recordedBy, notes = null }: Pick<Payment, 'at' | 'recordedBy' | 'notes'>,
    ): void => {
      const written = { organization_id, notes, created_by_member_id: recordedBy, created_at: at };
      const group = add('payment_groups', { ...written, kind: 'wallet_transfer' });
      const arriving = { ...to, amount: convert(from.amount, from.currency, to.currency, at) };
      const addLeg = (kind: TransactionKind, leg: typeof from, other: typeof from) => {
        const { walletId, amount, currency } = leg;
        const transaction_id = add('transactions', {
          ...written,
          kind,
          amount,
          currency,
          wallet_id: walletId,
          payment_group_id: group,
          transfer_group_id: group,
          paid_at: at,
        });
        if (other.currency !== currency) {
          const counterpart = { transaction_id, currency: other.currency, amount: other.amount, created_at: at };
          add('transaction_other_currency_amounts', counterpart);
        }
        move(walletId ?? currency, at, withSign(kind, amount));
      };
      addLeg('transferred_out_of_wallet', from, arriving);
      addLeg('transferred_into_wallet', arriving, from);
    },

    balanceAt: (wallet: WalletKey, at: string): number => balancesFrom(wallet, at).then,

    /** What could have been taken out at that moment without the wallet ever running dry since. */
    spareAt: (wallet: WalletKey, at: string): number => balancesFrom(wallet, at).lowest,
  };
};

export type CashBook = ReturnType<typeof makeCashBook>;
