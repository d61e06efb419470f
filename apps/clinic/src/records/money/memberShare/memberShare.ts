import { roundToCents } from '@quorvelane/domain/currencies';

/** The values from which a member's share of a treatment is computed. Amounts are in the treatment's currency. */
export type MemberShareInput = {
  /** The treatment's price. */
  amount?: number | null;
  paidByPatient?: number | null;
  /** What the clinic has spent on the treatment. */
  expenses?: number | null;
  /** As stored: 0.4 is 40 %. Null is the whole of what was paid, but nothing of the expenses. */
  profitShare?: number | null;
  expenseShare?: number | null;
  /** Whether the member earns by the whole price, paid or not. */
  includeUnrealized?: boolean | null;
};

export const effectiveProfitShare = (share: number | null | undefined): number => share ?? 1;
export const effectiveExpenseShare = (share: number | null | undefined): number => share ?? 0;

/** The amount that is shared. Overpayments are not, because they belong to the patient. */
const baseOf = ({ includeUnrealized, amount, paidByPatient }: MemberShareInput) =>
  includeUnrealized ? (amount ?? 0) : Math.min(paidByPatient ?? 0, amount ?? Number.POSITIVE_INFINITY);

/**
 * Expenses can use up a share, but nobody owes the clinic for them. To the cent: a third of 100 is settled with 33.33,
 * and a list adds up to its total.
 */
export const computeMemberShare = (input: MemberShareInput): number => {
  const profit = baseOf(input) * effectiveProfitShare(input.profitShare);
  return roundToCents(Math.max(profit - (input.expenses ?? 0) * effectiveExpenseShare(input.expenseShare), 0));
};

/** What the clinic still owes the member. */
export const computeMemberRemaining = (share: number, paidToMember: number): number =>
  Math.max(share - paidToMember, 0);
/** The amount that the member was paid beyond the share. */
export const computeMemberOverpaid = (share: number, paidToMember: number): number => Math.max(paidToMember - share, 0);

export const memberSharePaidFraction = (share: number, paidToMember: number): number =>
  share > 0 ? Math.min(Math.max(paidToMember / share, 0), 1) : 0;

type MemberShareBreakdown = {
  base: number;
  profitShare: number;
  /** Null if no expenses are deducted. */
  expenses: { amount: number; share: number } | null;
  memberShare: number;
};

export const getMemberShareBreakdown = (input: MemberShareInput): MemberShareBreakdown => {
  const expenses = { amount: input.expenses ?? 0, share: effectiveExpenseShare(input.expenseShare) };
  return {
    base: baseOf(input),
    profitShare: effectiveProfitShare(input.profitShare),
    expenses: expenses.amount !== 0 && expenses.share !== 0 ? expenses : null,
    memberShare: computeMemberShare(input),
  };
};
