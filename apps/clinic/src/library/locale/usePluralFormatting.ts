/*
 * Joins the locale's plural rules with its number formatter, and keeps the resulting object the
 * same until either the locale or the formatter changes.
 */
import { useMemo } from 'react';
import { useLocale } from './LocaleProvider';
import type { PluralFormatting } from './retryAfterPhrase';

export const usePluralFormatting = (): PluralFormatting => {
  const { locale, numberFormatter } = useLocale();
  return useMemo(
    () => ({
      pluralRules: new Intl.PluralRules(locale),
      formatNumber: (count) => numberFormatter.format(count),
    }),
    [locale, numberFormatter],
  );
};
