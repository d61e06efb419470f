import {
  convertBetweenSyrianPounds,
  isLegacySyrianPound,
  REDENOMINATED_SYP,
  requiresCurrencyRateLookup,
  SYP_DEPRECATION_CUTOFF,
} from './currencies.ts';
import type { SypDisambiguation } from './currencyNames.ts';

/** Less than an old pound is nothing: there is no coin for it. */
export const SYP_DUST_THRESHOLD = 1;

export const isFixedSyrianPoundPair = (one: string, other: string) =>
  convertBetweenSyrianPounds(1, one, other) !== null;

/** "≈" where a rate was needed, "=" where the two are simply the same. */
export const getConversionRateComparisonSymbol = (from: string, to: string) =>
  requiresCurrencyRateLookup(from, to) ? '≈' : '=';

const isBeforeCutoff = (createdAt: Date | string | null | undefined) =>
  createdAt != null && new Date(createdAt) < SYP_DEPRECATION_CUTOFF;

/** Whether a record may be in old pounds: it is already, or it is as old as they are. */
export const allowsOldSypFor = ({
  currency,
  createdAt,
}: {
  currency?: string | null;
  createdAt?: Date | string | null;
} = {}) => isLegacySyrianPound(currency ?? '') || isBeforeCutoff(createdAt);

/** Beside what was entered before the change, both pounds say which one they are. */
export const sypDisambiguationFor = (createdAt: Date | string | null | undefined): SypDisambiguation =>
  isBeforeCutoff(createdAt) ? 'all' : 'old';

export const isSypResidualEmpty = (amount: unknown) => Math.abs(Number(amount) || 0) < SYP_DUST_THRESHOLD;

/** A currency chosen for display before the change means the pound of today. */
export const normalizeStoredCurrency = (currency: string) =>
  isLegacySyrianPound(currency) ? REDENOMINATED_SYP : currency;
