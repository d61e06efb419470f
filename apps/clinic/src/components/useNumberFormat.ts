import { useMemo } from 'react';
import { useLocale } from '../library/locale/LocaleProvider';

/** Counts with their thousands parted, and whole per cents of values from 0 to 100. */
export const useNumberFormat = () => {
  const { locale } = useLocale();
  return useMemo(() => {
    const numbers = new Intl.NumberFormat(locale);
    const percents = new Intl.NumberFormat(locale, { style: 'percent', maximumFractionDigits: 0 });
    return {
      formatNumber: (value: number) => numbers.format(value),
      /** Where a number stands alone, after a colon or between dots: a "٠" would be read as one. */
      sayNumber: (value: number) => (value === 0 ? 'صفر' : numbers.format(value)),
      formatPercent: (value: number) => percents.format(value / 100),
    };
  }, [locale]);
};
