export type BalanceLabels = { total: string; paid: string; remaining: string; overpaid?: string };

const OVERPAID = 'مدفوع زيادة';
const TODAY = 'اليوم';

/** The labels of amounts that are not filtered, with others for what remained at the end of a period. */
export const periodHeadlineLabels = ({ overpaid = OVERPAID, ...labels }: BalanceLabels, end = TODAY) => ({
  ...labels,
  overpaid,
  asOfRemaining: `${labels.remaining} حتى ${end}`,
  asOfOverpaid: `${overpaid} حتى ${end}`,
});

/** The labels of amounts that are filtered to a period: due and paid within it, remaining at its end. */
export const periodBalanceLabels = (labels: BalanceLabels, end?: string): Required<BalanceLabels> => {
  const { asOfRemaining, asOfOverpaid } = periodHeadlineLabels(labels, end);
  return {
    total: 'المستحق خلال الفترة',
    paid: `${labels.paid} خلال الفترة`,
    remaining: asOfRemaining,
    overpaid: asOfOverpaid,
  };
};
