import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import type { AmountValue } from '#/utils/evaluateExpression';
import { WalletTransferError } from './WalletTransferError';

/** One side of a transfer: its wallet and amount. `walletId: null` is the currency's default wallet. */
export type TransferSide = { walletId: string | null; currency: string; amount: number };

export type TransferSides = { from: TransferSide; to: TransferSide };

/** A recorded transfer that is being edited. */
export type WalletTransferEdit = TransferSides & {
  transferGroupId: string;
  paidAt: string | null;
  note: string | null;
};

/** The values of the transfer form. */
export type TransferValues = {
  transferGroupId: string | null;
  from: string;
  to: string | null;
  amount: AmountValue;
  toAmount: AmountValue;
  note: string | null;
  paid_at: string | null;
};

/** Throws if a transfer is invalid. Within one currency, both sides get the sent amount. */
export const checkTransferSides = ({ from, to }: TransferSides): TransferSides & { isBetweenCurrencies: boolean } => {
  const isBetweenCurrencies = from.currency !== to.currency;
  const sides = { from, to: isBetweenCurrencies ? to : { ...to, amount: from.amount }, isBetweenCurrencies };
  if (!hasPositiveAmount(sides.from.amount) || !hasPositiveAmount(sides.to.amount)) {
    throw new WalletTransferError('أدخل مبلغًا أكبر من الصفر');
  }
  if (!isBetweenCurrencies && (from.walletId || null) === (to.walletId || null)) {
    throw new WalletTransferError('لا يمكن التحويل من المحفظة إلى نفسها');
  }
  return sides;
};
