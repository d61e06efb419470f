/*
 * Names a session's place by country, adding the city if known; without a country code, a city
 * alone gives undefined.
 */
import { countryName } from '@quorvelane/domain/places/countryName';
import type { SignedInSession } from './useSignedInSessions';

/** A place such as "سوريا، دمشق". */
export const placeName = (location: SignedInSession['location']): string | undefined => {
  if (!location?.countryCode) return undefined;
  const country = countryName(location.countryCode);
  return location.city ? `${country}، ${location.city}` : country;
};
