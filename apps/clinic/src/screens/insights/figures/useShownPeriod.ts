import { useValue } from '@legendapp/state/react';
import { useDeferredValue, useMemo } from 'react';
import { useOrganization } from '../../../library/user/organizationContext';
import { insightsOptions } from '../insightsOptions';
import { useInsightsCurrency } from '../useInsightsCurrency';

/**
 * Of what the screen shows figures: clinic, currency and period. After another choice they stay the former ones until the
 * new figures are read.
 */
export const useShownPeriod = () => {
  const { organizationId: chosenClinic } = useOrganization();
  const chosenCurrency = useInsightsCurrency();
  const chosenDates = useValue(insightsOptions.dateRange);
  const chosen = JSON.stringify([chosenClinic, chosenCurrency, chosenDates.start, chosenDates.end]);
  const shown = useDeferredValue(chosen);
  const period = useMemo(() => {
    const [organizationId, currency, start, end] = JSON.parse(shown);
    return {
      organizationId: organizationId as string,
      currency: currency as string,
      start: start === null ? null : new Date(start),
      end: end === null ? null : new Date(end),
    };
  }, [shown]);
  return { ...period, key: shown, isOutdated: shown !== chosen };
};
