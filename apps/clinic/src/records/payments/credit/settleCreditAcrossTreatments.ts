import { roundToCents } from '@quorvelane/domain/currencies';
import { getPositiveBalanceEntries, hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import { ROUNDING_TOLERANCE } from '../quickPayment/distributeQuickPayment';
import type { BalancesByCurrency } from './patientBalance';

/** A treatment that credit may pay; `remaining_amount` is what it still owes, in its currency. */
export type SettlementCandidate = { id: string; currency: string; remaining_amount: number };

/** Credit of one currency that is applied to one treatment. */
export type CreditAllocation = {
  treatmentId: string;
  treatmentCurrency: string;
  amountInTreatmentCurrency: number;
  /** The credit's currency. */
  fundingCurrency: string;
  amountInFundingCurrency: number;
};

type Options = {
  balancesByCurrency: BalancesByCurrency;
  /** In the order in which credit is applied to them. */
  treatments: readonly SettlementCandidate[];
  /** What one unit of the credit's currency is worth in the treatment's; null without a usable rate. */
  factor: (fundingCurrency: string, treatmentCurrency: string) => number | null;
};

/**
 * Decides which credit pays which treatment. All are first paid with credit in their own currency; only what is left
 * of it is converted.
 */
export const settleCreditAcrossTreatments = ({ balancesByCurrency, treatments, factor }: Options) => {
  const available = new Map(Object.entries(balancesByCurrency).filter(([, balance]) => hasPositiveAmount(balance)));
  const owed = new Map(treatments.map(({ id, remaining_amount }) => [id, remaining_amount]));
  const allocations: CreditAllocation[] = [];

  const apply = (fundingCurrency: string, { id, currency }: SettlementCandidate) => {
    const [stillOwed, stillAvailable] = [owed.get(id) ?? 0, available.get(fundingCurrency) ?? 0];
    if (!hasPositiveAmount(stillOwed) || !hasPositiveAmount(stillAvailable)) return;
    const rate = fundingCurrency === currency ? 1 : factor(fundingCurrency, currency);
    if (rate === null || !(rate > 0)) return;

    const needed = stillOwed / rate;
    const isCovered = needed <= stillAvailable + ROUNDING_TOLERANCE;
    const amountInFundingCurrency = Math.min(roundToCents(isCovered ? needed : stillAvailable), stillAvailable);
    if (!hasPositiveAmount(amountInFundingCurrency)) return;
    const amountInTreatmentCurrency = isCovered
      ? stillOwed
      : Math.min(roundToCents(amountInFundingCurrency * rate), stillOwed);
    if (!hasPositiveAmount(amountInTreatmentCurrency)) return;

    allocations.push({
      treatmentId: id,
      treatmentCurrency: currency,
      amountInTreatmentCurrency,
      fundingCurrency,
      amountInFundingCurrency,
    });
    available.set(fundingCurrency, stillAvailable - amountInFundingCurrency);
    owed.set(id, stillOwed - amountInTreatmentCurrency);
  };

  for (const treatment of treatments) apply(treatment.currency, treatment);
  const currencies = [...available.keys()].sort();
  for (const treatment of treatments) {
    for (const currency of currencies) if (currency !== treatment.currency) apply(currency, treatment);
  }
  return {
    allocations,
    remainingBalanceByCurrency: Object.fromEntries(getPositiveBalanceEntries(Object.fromEntries(available))),
  };
};
