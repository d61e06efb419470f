import { roundToCents } from '@quorvelane/domain/currencies';
import { hasPositiveAmount, isOfKind, PATIENT_CREDIT_WITHDRAWAL_KINDS } from '@quorvelane/domain/transactionKinds';

type Payment = { kind: string | null; amount: number | null };

/** What is taken out of one payment. */
export type ConsumptionStep<P extends Payment> = {
  payment: P;
  takenAmount: number;
  /** What stays of the payment; 0 when all of it is taken. */
  remainder: number;
  takesWholePayment: boolean;
};

export const isAppliedCredit = ({ kind }: Pick<Payment, 'kind'>) => isOfKind(PATIENT_CREDIT_WITHDRAWAL_KINDS, kind);

/**
 * Takes an amount out of payments, in their order. Credit that was applied comes first: giving that back moves no
 * money.
 */
export const planPaymentConsumption = <P extends Payment>(
  payments: readonly P[],
  target: number | 'all',
): ConsumptionStep<P>[] => {
  let missing = target === 'all' ? Number.POSITIVE_INFINITY : roundToCents(target);
  const steps: ConsumptionStep<P>[] = [];
  const inOrder = [...payments.filter(isAppliedCredit), ...payments.filter((payment) => !isAppliedCredit(payment))];
  for (const payment of inOrder) {
    if (!hasPositiveAmount(missing)) break;
    const amount = payment.amount ?? 0;
    if (!hasPositiveAmount(amount)) continue;
    const taken = Math.min(amount, missing);
    const remainder = roundToCents(amount - taken);
    // A remainder that is displayed as 0.00 could never be paid out, so it is taken too.
    const takesWholePayment = !hasPositiveAmount(remainder);
    const takenAmount = takesWholePayment ? amount : roundToCents(taken);
    steps.push({ payment, takenAmount, remainder: takesWholePayment ? 0 : remainder, takesWholePayment });
    missing = roundToCents(missing - takenAmount);
  }
  return steps;
};

/** What a plan does to transactions; the rights that it needs follow from that. */
export type PlanShape = { shrinks: boolean; removes: boolean; deposits: boolean };

export const shapeOfPlan = <P extends Payment>(plan: readonly ConsumptionStep<P>[]): PlanShape => ({
  shrinks: plan.some(({ takesWholePayment }) => !takesWholePayment),
  removes: plan.some(({ takesWholePayment }) => takesWholePayment),
  deposits: plan.some(({ payment }) => !isAppliedCredit(payment)),
});
