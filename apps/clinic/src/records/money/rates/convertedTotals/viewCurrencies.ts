import { isLegacySyrianPound } from '@quorvelane/domain/currencies';
import { normalizeStoredCurrency } from '@quorvelane/domain/syrianPounds';
import { useCallback, useEffect, useEffectEvent, useMemo } from 'react';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';

/** The currencies in which amounts can be looked at: the clinic's, but for the old Syrian pound beside others. */
export const useViewCurrencies = (): readonly string[] => {
  const enabled = useEnabledCurrencies();
  return useMemo(() => {
    const current = enabled.filter((code) => !isLegacySyrianPound(code));
    return current.length > 0 ? current : enabled;
  }, [enabled]);
};

/** A remembered currency, or the first of those that are offered when it is none of them. */
export const useNormalizedViewCurrency = (value: string): string => {
  const offered = useViewCurrencies();
  const wanted = normalizeStoredCurrency(value);
  return offered.includes(wanted) ? wanted : (offered[0] ?? wanted);
};

/** Replaces the currency that a screen remembers once the clinic no longer works with it. */
export const useEnsureOfferedViewCurrency = (value: string, setValue: (currency: string) => void) => {
  const offered = useViewCurrencies();
  const [first] = offered;
  const isOffered = offered.includes(normalizeStoredCurrency(value));
  const choose = useEffectEvent(setValue);
  useEffect(() => {
    if (!isOffered && first) choose(first);
  }, [isOffered, first]);
};

/** Where a currency's card stands: in the clinic's order; those with which it no longer works come last. */
export const useCurrencyCardRank = () => {
  const enabled = useEnabledCurrencies();
  return useCallback(
    (currency: string) => {
      const place = (enabled as readonly string[]).indexOf(currency);
      return place === -1 ? Number.MAX_SAFE_INTEGER : place;
    },
    [enabled],
  );
};
