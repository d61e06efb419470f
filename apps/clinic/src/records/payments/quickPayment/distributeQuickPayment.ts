/** Smaller differences are floating-point error. */
export const ROUNDING_TOLERANCE = 0.000001;

export type OpenDebt = { id: string; currency: string; remaining_amount: number };

export type Allocation = {
  id: string;
  treatmentCurrency: string;
  amountInTreatmentCurrency: number;
  amountInEnteredCurrency: number;
};

type Options = {
  enteredAmount: number;
  /** In the order in which they are paid off. */
  treatments: readonly OpenDebt[];
  /** What one unit of the entered currency is worth in each other currency. */
  factorByCurrency: ReadonlyMap<string, number>;
};

/** Pays off one treatment after the other, until the money is used up. */
export const distributeQuickPayment = ({ enteredAmount, treatments, factorByCurrency }: Options) => {
  let left = Number.isFinite(enteredAmount) ? Math.max(0, enteredAmount) : 0;
  const allocations: Allocation[] = [];
  const unfillableTreatmentIds: string[] = [];
  for (const { id, currency, remaining_amount: remaining } of treatments) {
    const factor = factorByCurrency.get(currency) ?? 0;
    if (!(factor > 0)) {
      unfillableTreatmentIds.push(id);
      continue;
    }
    if (!(remaining > 0) || left <= ROUNDING_TOLERANCE) continue;
    const inEntered = Math.min(left, remaining / factor);
    allocations.push({
      id,
      treatmentCurrency: currency,
      amountInTreatmentCurrency: Math.min(inEntered * factor, remaining),
      amountInEnteredCurrency: inEntered,
    });
    left -= inEntered;
  }
  return { allocations, excessInEnteredCurrency: Math.max(0, left), unfillableTreatmentIds };
};
