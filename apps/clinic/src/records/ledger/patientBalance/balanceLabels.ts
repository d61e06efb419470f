export type BalanceLabels = { total: string; paid: string; remaining: string; overpaid?: string };

const OVERPAID = 'مدفوع زيادة';
const TODAY = 'اليوم';

/** The labels of amounts that are filtered to a period: due and paid within it, remaining at its end. */
export const periodBalanceLabels = (
  { paid, remaining, overpaid = OVERPAID }: BalanceLabels,
  end = TODAY,
): Required<BalanceLabels> => ({
  total: 'المستحق خلال الفترة',
  paid: `${paid} خلال الفترة`,
  remaining: `${remaining} حتى ${end}`,
  overpaid: `${overpaid} حتى ${end}`,
});
