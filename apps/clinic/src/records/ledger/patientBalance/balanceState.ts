/** A balance of no more than this counts as settled. */
export const BALANCE_TOLERANCE = 0.01;

/** What everything costs, and what was paid for it, in one currency. */
export type BalanceAmounts = { total: number; paid: number };

/** One currency's amounts: `balance` up to the end of the period, `period` only within it. */
export type CurrencyBalance = { currency: string; balance: BalanceAmounts; period: BalanceAmounts };

type BalanceRow = {
  currency: string;
  total_cost: number;
  total_paid: number;
  period_cost: number;
  period_paid: number;
};

/** Converts a row of a balance query. */
export const toCurrencyBalance = (row: BalanceRow): CurrencyBalance => ({
  currency: row.currency,
  balance: { total: row.total_cost, paid: row.total_paid },
  period: { total: row.period_cost, paid: row.period_paid },
});

export type BalanceState = 'overpaid' | 'owing' | 'empty' | 'settled';

export const getNetBalance = ({ total, paid }: BalanceAmounts) => ({
  remaining: Math.max(total - paid, 0),
  overpaid: Math.max(paid - total, 0),
});

export const getBalanceState = (amounts: BalanceAmounts): BalanceState => {
  const { remaining, overpaid } = getNetBalance(amounts);
  if (overpaid > BALANCE_TOLERANCE) return 'overpaid';
  if (remaining > BALANCE_TOLERANCE) return 'owing';
  const isEmpty = [amounts.total, amounts.paid].every((amount) => Math.abs(amount) <= BALANCE_TOLERANCE);
  return isEmpty ? 'empty' : 'settled';
};

/** The parts of a balance, for a chart. */
export const balancePieData = (amounts: BalanceAmounts) => {
  switch (getBalanceState(amounts)) {
    case 'empty':
      return [{ id: 'pie-empty', name: 'empty', value: 1, color: '#d4d4d4' }];
    case 'overpaid':
      return [{ id: 'pie-overpaid', name: 'overpaid', value: 1, color: 'orange' }];
    default:
      return [
        { id: 'pie-paid', name: 'paid', value: Math.max(amounts.paid, 0), color: 'green' },
        { id: 'pie-remaining', name: 'remaining', value: getNetBalance(amounts).remaining, color: 'red' },
      ];
  }
};
