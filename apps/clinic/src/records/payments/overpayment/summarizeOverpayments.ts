/*
 * Turns rows with a remaining amount into the list of overpaid treatments and their sums per
 * currency. A single pass fills the map and the totals together, so the totals cover exactly the
 * listed treatments.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import type { LabelledTreatment } from './convertOverpayments';

type Row = { id: string; currency: string | null; remaining_amount: number | null };

export type OverpaidTreatment = LabelledTreatment & { excess: number; currency: string };

export type OverpaymentSummary = {
  treatments: OverpaidTreatment[];
  totalsByCurrency: Record<string, number>;
  isOverpaid: boolean;
};

/** The overpaid treatments among a patient's, and by how much in each currency. */
export const summarizeOverpayments = <R extends Row>(
  rows: readonly R[],
  labelOf: (row: R) => string,
): OverpaymentSummary => {
  const treatments = new Map<string, OverpaidTreatment>();
  const totalsByCurrency: Record<string, number> = {};
  for (const row of rows) {
    // Overpaid means a negative remaining amount: -12.5 becomes an excess of 12.5, while null
    // counts as 0 and is skipped below.
    const excess = roundToCents(-(row.remaining_amount ?? 0));
    // The first row of a treatment counts, so a repeated id can't add its excess to the totals
    // twice.
    if (treatments.has(row.id) || !hasPositiveAmount(excess)) continue;
    const currency = row.currency ?? '';
    treatments.set(row.id, { treatmentId: row.id, treatmentLabel: labelOf(row), excess, currency });
    totalsByCurrency[currency] = roundToCents((totalsByCurrency[currency] ?? 0) + excess);
  }
  return { treatments: [...treatments.values()], totalsByCurrency, isOverpaid: treatments.size > 0 };
};
