/*
 * Scales a byte count to a fitting unit and writes it with a `NumberFormat` that is memoized by
 * locale, unit and number of decimals.
 */
import { memoize } from '#/utils/memoize';

const UNITS = ['byte', 'kilobyte', 'megabyte', 'gigabyte', 'terabyte'];

const formatterOf = memoize(
  (locale: string, unit: string, fractionDigits: number) =>
    new Intl.NumberFormat(locale, {
      style: 'unit',
      unit,
      unitDisplay: 'narrow',
      minimumFractionDigits: fractionDigits,
      maximumFractionDigits: fractionDigits,
    }),
);

/** The size of a file on the device, in units of 1024. */
export const formatBytes = (bytes: number, locale: string): string => {
  let [value, step] = [bytes, 0];
  // 1536 is divided once: 1.5 at step 1. The step stops at terabytes, however large the value.
  while (value >= 1024 && step < UNITS.length - 1) {
    value /= 1024;
    step += 1;
  }
  return formatterOf(locale, UNITS[step] ?? '', step === 0 ? 0 : 1).format(value);
};
