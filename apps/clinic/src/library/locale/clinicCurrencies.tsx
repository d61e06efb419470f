import { DEFAULT_ENABLED_CURRENCIES } from '@quorvelane/domain/enabledCurrencies';
import type { Enum } from '@quorvelane/domain/enums';
import { createContext, useContext } from 'react';

const EnabledCurrenciesContext = createContext<readonly Enum<'Currency'>[]>(DEFAULT_ENABLED_CURRENCIES);
export const EnabledCurrenciesProvider = EnabledCurrenciesContext.Provider;

/** The currencies that the clinic works with, its own first. */
export const useEnabledCurrencies = () => useContext(EnabledCurrenciesContext);

/** The clinic's own currency. */
export const useDefaultCurrency = () => useEnabledCurrencies()[0] ?? 'USD';

const HomeCountryContext = createContext<string | null>(null);
export const HomeCountryProvider = HomeCountryContext.Provider;

/** The clinic's country, as for phone numbers without a country code. */
export const useHomeCountry = () => useContext(HomeCountryContext);
