import { isLegacySyrianPound } from '@quorvelane/domain/currencies';
import { normalizeStoredCurrency } from '@quorvelane/domain/syrianPounds';
import { useCallback, useEffect, useEffectEvent, useMemo } from 'react';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';

/**
 * The currencies in which amounts can be shown: the clinic's, without the old Syrian pound unless it is the only one.
 */
export const useViewCurrencies = (): readonly string[] => {
  const enabled = useEnabledCurrencies();
  return useMemo(() => {
    const current = enabled.filter((code) => !isLegacySyrianPound(code));
    return current.length > 0 ? current : enabled;
  }, [enabled]);
};

/** The remembered currency if it is still offered, else the first one. */
export const useNormalizedViewCurrency = (value: string): string => {
  const offered = useViewCurrencies();
  const wanted = normalizeStoredCurrency(value);
  return offered.includes(wanted) ? wanted : (offered[0] ?? wanted);
};

/** Replaces a screen's remembered currency if it is no longer offered. */
export const useEnsureOfferedViewCurrency = (value: string, setValue: (currency: string) => void) => {
  const offered = useViewCurrencies();
  const [first] = offered;
  const isOffered = offered.includes(normalizeStoredCurrency(value));
  const choose = useEffectEvent(setValue);
  useEffect(() => {
    if (!isOffered && first) choose(first);
  }, [isOffered, first]);
};

/** The position of a currency's card: in the clinic's order, with currencies that it no longer uses last. */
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
