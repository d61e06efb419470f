/** Null where nothing came in: no share can be told of nothing. */
export const getExpenseToIncomeRatio = (expenses: number, income: number) => (income > 0 ? expenses / income : null);
