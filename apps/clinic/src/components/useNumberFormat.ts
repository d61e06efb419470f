import { useMemo } from 'react';
import { useLocale } from '../library/locale/LocaleProvider';

/** Formats counts with separated thousands, and values from 0 to 100 as whole per cents. */
export const useNumberFormat = () => {
  const { locale } = useLocale();
  return useMemo(() => {
    const numbers = new Intl.NumberFormat(locale);
    const percents = new Intl.NumberFormat(locale, { style: 'percent', maximumFractionDigits: 0 });
    return {
      formatNumber: (value: number) => numbers.format(value),
      /** For numbers that stand alone, after a colon or between dots: there, "٠" would look like a dot. */
      sayNumber: (value: number) => (value === 0 ? 'صفر' : numbers.format(value)),
      formatPercent: (value: number) => percents.format(value / 100),
    };
  }, [locale]);
};
