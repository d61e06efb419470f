/*
 * Names a region in Arabic, falling back to the code itself.
 */
import { remember } from './remember';

const countryNames = remember(() => {
  try {
    return new Intl.DisplayNames(['ar'], { type: 'region' });
  } catch {
    return undefined;
  }
});

/** "سوريا" for "SY". */
export const countryName = (code: string): string => {
  try {
    return countryNames()?.of(code) ?? code;
  } catch {
    // `of` throws a RangeError for a malformed code.
    return code;
  }
};
