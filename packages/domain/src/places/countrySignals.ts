import { presetFor } from '../countryPresets.ts';
import { COUNTRY_TIME_ZONES } from './countryTimeZones.ts';

let countries: ReadonlyMap<string, string> | undefined;

const countriesByZone = () =>
  new Map(
    Object.entries(COUNTRY_TIME_ZONES).flatMap(([country, zones]) =>
      zones.split(' ').map((zone): [string, string] => [zone, country]),
    ),
  );

/** Any country of the world: "DE" for "Europe/Berlin". */
export const anyCountryFromTimezone = (timeZone: string | null | undefined): string | null => {
  countries ??= countriesByZone();
  return countries.get(timeZone ?? '') ?? null;
};

/** Any country of the world: "SA" for "ar-SA" or "ar_Arab_SA". */
export const anyCountryFromLanguageTag = (tag: string | null | undefined): string | null => {
  const [, ...parts] = (tag ?? '').replaceAll('_', '-').split('-');
  return parts.find((part) => /^[a-z]{2}$/i.test(part))?.toUpperCase() ?? null;
};

/** Null for a country in which no clinic can be. */
const ifOffered = (country: string | null) => (presetFor(country) ? country : null);

export const countryFromTimezone = (timeZone: string | null | undefined) => ifOffered(anyCountryFromTimezone(timeZone));
export const countryFromLanguageTag = (tag: string | null | undefined) => ifOffered(anyCountryFromLanguageTag(tag));
