import { shouldPolyfill as lacksDisplayNames } from '@formatjs/intl-displaynames/should-polyfill.js';
import { shouldPolyfill as lacksListFormat } from '@formatjs/intl-listformat/should-polyfill.js';
import { shouldPolyfill as lacksLocale } from '@formatjs/intl-locale/should-polyfill.js';
import { shouldPolyfill as lacksPluralRules } from '@formatjs/intl-pluralrules/should-polyfill.js';
import { shouldPolyfill as lacksRelativeTime } from '@formatjs/intl-relativetimeformat/should-polyfill.js';
import { addArabicCountries } from './addArabicCountries';
import { polyfillNumbers } from './polyfillNumbers';

/**
 * Adds the locale services that the phone's engine lacks, each with its Arabic data; dates and time zones come from the
 * system. Each builds on the ones before it.
 */
export const polyfillIntl = async (language: string) => {
  if (lacksLocale()) await import('@formatjs/intl-locale/polyfill-force.js');
  if (lacksPluralRules(language)) {
    await import('@formatjs/intl-pluralrules/polyfill-force.js');
    await import('@formatjs/intl-pluralrules/locale-data/ar.js');
  }
  await polyfillNumbers();
  if (lacksRelativeTime(language)) {
    await import('@formatjs/intl-relativetimeformat/polyfill-force.js');
    await import('@formatjs/intl-relativetimeformat/locale-data/ar.js');
    addArabicCountries(Intl.RelativeTimeFormat);
  }
  if (lacksListFormat(language)) {
    await import('@formatjs/intl-listformat/polyfill-force.js');
    await import('@formatjs/intl-listformat/locale-data/ar.js');
  }
  if (!('DurationFormat' in Intl)) await import('@formatjs/intl-durationformat/polyfill.js');
  if (lacksDisplayNames(language)) {
    await import('@formatjs/intl-displaynames/polyfill-force.js');
    await import('@formatjs/intl-displaynames/locale-data/ar.js');
    // People also look for a country by its English name.
    await import('@formatjs/intl-displaynames/locale-data/en.js');
  }
  return true;
};
