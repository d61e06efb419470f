import { useMemo } from 'react';
import type { BuildQuery } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useViewCurrencies } from '#/records/money/rates/convertedTotals/viewCurrencies';

/** The clinic's currencies, then others that an account has rows in. Keep `buildUsed` the same for the same account. */
export const useCurrenciesWith = (buildUsed: BuildQuery<{ currency: string | null }>, name: string) => {
  const offered = useViewCurrencies();
  const { data: used } = useLiveQuery(buildUsed, name, { canWait: true });
  return useMemo(() => {
    const others = (used ?? []).flatMap(({ currency }) => (currency && !offered.includes(currency) ? currency : []));
    return [...offered, ...others.sort()];
  }, [offered, used]);
};
