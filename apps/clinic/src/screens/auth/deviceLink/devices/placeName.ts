import { remember } from '../../../../utils/remember';
import type { SignedInSession } from './useSignedInSessions';

const countryNames = remember(() => {
  try {
    return new Intl.DisplayNames(['ar'], { type: 'region' });
  } catch {
    return undefined;
  }
});

const countryOf = (code: string) => {
  try {
    return countryNames()?.of(code) ?? code;
  } catch {
    return code;
  }
};

/** "سوريا، دمشق" */
export const placeName = (location: SignedInSession['location']): string | undefined => {
  if (!location?.countryCode) return undefined;
  const country = countryOf(location.countryCode);
  return location.city ? `${country}، ${location.city}` : country;
};
