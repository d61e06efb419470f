import { roundToCents } from '@quorvelane/domain/currencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { numToWords } from '#/utils/numToWords';

/** An amount in words, as on a receipt: "مائة وخمسون". Its fraction follows as hundredths. */
export function AmountInWords({ amount }: { amount: number | null }) {
  const { numberFormatter } = useLocale();
  // Rounded first: 4.35 * 100 is a little less than 435.
  const rounded = roundToCents(amount ?? 0);
  const whole = numToWords(rounded);
  const hundredths = Math.round((rounded % 1) * 100);
  if (!whole) return null;
  return hundredths > 0 ? `${whole} و${numberFormatter.format(hundredths)}/${numberFormatter.format(100)}` : whole;
}
