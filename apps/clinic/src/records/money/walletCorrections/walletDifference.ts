import { LEAST_AMOUNT } from '@quorvelane/domain/transactionKinds';

/** What a wallet holds beyond its total; below zero where it holds less. Sums of cents are off by less than half a cent. */
export const walletDifference = (onHand: number, total: number): number => {
  const difference = onHand - total;
  return Math.abs(difference) < LEAST_AMOUNT ? 0 : difference;
};
