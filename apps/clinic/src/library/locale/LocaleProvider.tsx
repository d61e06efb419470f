import { createContext, type ReactNode, useContext } from 'react';
import { createLocaleFormatters, type LocaleFormatters, type LocaleSettings } from './createLocaleFormatters';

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
}: LocaleSettings & { children: ReactNode }) {
  const formatters = createLocaleFormatters({ locale, hourCycle, currencyNotation, sypDisambiguation });
  return <LocaleContext.Provider value={formatters}>{children}</LocaleContext.Provider>;
}
