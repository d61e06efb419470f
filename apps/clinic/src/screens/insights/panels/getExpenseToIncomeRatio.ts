/** Null without income, where there is no ratio. */
export const getExpenseToIncomeRatio = (expenses: number, income: number) => (income > 0 ? expenses / income : null);
