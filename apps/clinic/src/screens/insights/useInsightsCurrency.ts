import { useValue } from '@legendapp/state/react';
import { useNormalizedViewCurrency } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { insightsOptions } from './insightsOptions';

/** The currency in which the figures are: the chosen one, if the clinic still works with it. */
export const useInsightsCurrency = () => useNormalizedViewCurrency(useValue(insightsOptions.selectedCurrency));
