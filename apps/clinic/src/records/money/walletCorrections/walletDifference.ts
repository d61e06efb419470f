import { LEAST_AMOUNT } from '@quorvelane/domain/transactionKinds';

/** The counted amount minus the wallet's total. Differences below half a cent are rounding errors and count as none. */
export const walletDifference = (onHand: number, total: number): number => {
  const difference = onHand - total;
  return Math.abs(difference) < LEAST_AMOUNT ? 0 : difference;
};
