import { COUNTRY_PRESETS } from '../countryPresets.ts';

/** Syria has a back end of its own, all other countries share one. */
export type RegionalDomain = 'sy' | 'net';

const LISTED: Readonly<Record<RegionalDomain, readonly string[]>> = { sy: ['SY'], net: Object.keys(COUNTRY_PRESETS) };

/** Where a new clinic can be. */
export const listedCountries = (domain: RegionalDomain): readonly string[] => LISTED[domain];

/** What hints at a clinic's country, the most trusted first. */
export const COUNTRY_SIGNALS = ['phone', 'gps', 'ip', 'timezone', 'language'] as const;

export type CountrySignal = (typeof COUNTRY_SIGNALS)[number];
export type CountrySignals = { [signal in CountrySignal]?: string | null };

export const pickDefaultCountry = (
  domain: RegionalDomain,
  signals: CountrySignals,
): { country: string; signal: CountrySignal | 'domain' } | null => {
  const listed = listedCountries(domain);
  const [only] = listed;
  if (only && listed.length === 1) return { country: only, signal: 'domain' };
  for (const signal of COUNTRY_SIGNALS) {
    const country = signals[signal];
    if (country && listed.includes(country)) return { country, signal };
  }
  return null;
};
