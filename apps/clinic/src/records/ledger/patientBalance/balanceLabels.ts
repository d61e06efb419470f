export type BalanceLabels = { total: string; paid: string; remaining: string; overpaid?: string };

const OVERPAID = 'مدفوع زيادة';
const TODAY = 'اليوم';

/** For amounts of a period: what fell due and was paid in it, beside what was left at its end. */
export const periodBalanceLabels = (
  { paid, remaining, overpaid = OVERPAID }: BalanceLabels,
  end = TODAY,
): Required<BalanceLabels> => ({
  total: 'المستحق خلال الفترة',
  paid: `${paid} خلال الفترة`,
  remaining: `${remaining} حتى ${end}`,
  overpaid: `${overpaid} حتى ${end}`,
});
