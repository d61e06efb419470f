import { useValue } from '@legendapp/state/react';
import { useEffect, useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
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
  // Nothing is converted here: only in old Syrian pounds are payments shown for what was priced in them.
  const offered: readonly string[] = useEnabledCurrencies();
  const chosen = useValue(chosenCurrency$);
  const build = useMemo(
    () => (chosen ? skipToken : createBuildCurrenciesQuery(organizationId, { start, end })),
    [chosen, organizationId, start, end],
  );
  const { data: used, isLoading } = useLiveQuery(build, 'dashboard:money-currencies');
  const frequent = used?.find(({ currency }) => currency && offered.includes(currency))?.currency;
  useEffect(() => {
    if (frequent) choose(frequent);
  }, [frequent]);
  const wanted = chosen || frequent || '';
  const other = useNormalizedViewCurrency(wanted);
  const currency = offered.includes(wanted) ? wanted : other;
  return { currency: isLoading ? undefined : currency, offered, choose };
};
