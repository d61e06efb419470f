import { useValue } from '@legendapp/state/react';
import { createContext, type ReactNode, useContext } from 'react';
import { createLocaleFormatters, type LocaleFormatters, type LocaleSettings } from './createLocaleFormatters';
import { timeZone$ } from './deviceLocale';

const LocaleContext = createContext<LocaleFormatters | null>(null);

/** How numbers, amounts, dates and times are written here. */
export const useLocale = () => {
  const formatters = useContext(LocaleContext);
  if (!formatters) throw new Error('Locale context not found');
  return formatters;
};

/**
 * Writes numbers, amounts, dates and times beneath it in its own way.
 *
 *     <LocaleProvider locale="ar-SY-u-nu-latn" currencyNotation="compact">{sample}</LocaleProvider>
 */
export function LocaleProvider({
  locale,
  hourCycle,
  currencyNotation,
  sypDisambiguation,
  children,
}: Omit<LocaleSettings, 'timeZone'> & { children: ReactNode }) {
  const timeZone = useValue(timeZone$) ?? undefined;
  const formatters = createLocaleFormatters({ locale, hourCycle, currencyNotation, sypDisambiguation, timeZone });
  return <LocaleContext.Provider value={formatters}>{children}</LocaleContext.Provider>;
}
