import { presetFor } from '../countryPresets.ts';
import { COUNTRY_TIME_ZONES } from './countryTimeZones.ts';

let countries: ReadonlyMap<string, string> | undefined;

const countriesByZone = () =>
  new Map(
    Object.entries(COUNTRY_TIME_ZONES).flatMap(([country, zones]) =>
      zones.split(' ').map((zone): [string, string] => [zone, country]),
    ),
  );

/** Of the whole world: "DE" for "Europe/Berlin". */
export const anyCountryFromTimezone = (timeZone: string | null | undefined): string | null => {
  countries ??= countriesByZone();
  return countries.get(timeZone ?? '') ?? null;
};

/** Of the whole world: "SA" for "ar-SA" or "ar_Arab_SA". */
export const anyCountryFromLanguageTag = (tag: string | null | undefined): string | null => {
  const [, ...parts] = (tag ?? '').replaceAll('_', '-').split('-');
  return parts.find((part) => /^[a-z]{2}$/i.test(part))?.toUpperCase() ?? null;
};

const offered = (country: string | null) => (presetFor(country) ? country : null);

/** Only where a clinic can be. */
export const countryFromTimezone = (timeZone: string | null | undefined) => offered(anyCountryFromTimezone(timeZone));
/** Only where a clinic can be. */
export const countryFromLanguageTag = (tag: string | null | undefined) => offered(anyCountryFromLanguageTag(tag));
