/** Somebody from whom no price and no payment is hidden. */
export const SEES_ALL = {
  bills: { memberId: null, own: true, others: true },
  prices: { own: true, others: true },
  toothNumbering: 'iso_3950' as const,
};
