import { presetFor } from './countryPresets.ts';
import { Constants, type Enum } from './enums.ts';
import { parseRoles as parseStoredList } from './permissions.ts';

type Currency = Enum<'Currency'>;

/** Every currency that the system knows, both Syrian pounds included. */
export const ALL_CURRENCIES: readonly Currency[] = Constants.public.Enums.Currency;

/** For a clinic that says nothing, in a country without a preset: none may be missing from its totals. */
export const DEFAULT_ENABLED_CURRENCIES: readonly Currency[] = ALL_CURRENCIES;

export const isCurrency = (code: string): code is Currency => (ALL_CURRENCIES as readonly string[]).includes(code);

/** A stored list of currencies, in any of its forms; the fallback when it names none. */
export const parseEnabledCurrencies = (
  stored: readonly string[] | string | null | undefined,
  fallback: readonly Currency[] = DEFAULT_ENABLED_CURRENCIES,
): readonly Currency[] => {
  const enabled = parseStoredList(stored).filter(isCurrency);
  return enabled.length > 0 ? enabled : fallback;
};

export const fallbackCurrenciesFor = (country: string | null | undefined): readonly Currency[] =>
  presetFor(country)?.currencies ?? DEFAULT_ENABLED_CURRENCIES;

export const clinicEnabledCurrencies = (
  stored: readonly string[] | string | null | undefined,
  country: string | null | undefined,
) => parseEnabledCurrencies(stored, fallbackCurrenciesFor(country));
