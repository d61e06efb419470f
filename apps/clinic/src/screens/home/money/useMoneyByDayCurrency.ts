import { useValue } from '@legendapp/state/react';
import { useEffect, useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { userSetting$ } from '#/library/storage/userSetting';
import { useOrganization } from '#/library/user/organizationContext';
import { useNormalizedViewCurrency } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { createBuildCurrenciesQuery } from './moneyByDayQueries';

const chosenCurrency$ = userSetting$('dashboard.money.selectedCurrency', '');
const choose = (currency: string) => chosenCurrency$.set(currency);

/**
 * The currency of the home page's chart. Until the user chooses one, it is the one that the clinic used most often this
 * month. That is then remembered, so that it doesn't change from day to day. Undefined until it is known.
 */
export const useMoneyByDayCurrency = (start: Date, end: Date) => {
  const { organizationId } = useOrganization();
  const enabled: readonly string[] = useEnabledCurrencies();
  const chosen = useValue(chosenCurrency$);
  const build = useMemo(() => createBuildCurrenciesQuery(organizationId, { start, end }), [organizationId, start, end]);
  const { data, isLoading } = useLiveQuery(build, 'dashboard:money-currencies');
  const used = (data ?? []).flatMap(({ currency }) => currency || []);
  const frequent = used.find((currency) => enabled.includes(currency));
  useEffect(() => {
    if (frequent && !chosenCurrency$.peek()) choose(frequent);
  }, [frequent]);
  // Nothing is converted here. What is paid for a price in old Syrian pounds, or in another currency that the clinic no
  // longer uses, is shown in that one alone.
  const offered = [...new Set([...enabled, ...used])];
  const wanted = chosen || frequent || '';
  const other = useNormalizedViewCurrency(wanted);
  const isOffered = offered.includes(wanted);
  return { currency: isOffered ? wanted : isLoading ? undefined : other, offered, choose };
};
