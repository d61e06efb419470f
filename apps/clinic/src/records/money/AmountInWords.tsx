import { roundToCents } from '@quorvelane/domain/currencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { numToWords } from '#/utils/numToWords';

/** An amount in words, as on a receipt: "مائة وخمسون". Its fraction follows as hundredths. */
export function AmountInWords({ amount }: { amount: number | null }) {
  const { numberFormatter } = useLocale();
  const whole = numToWords(amount ?? 0);
  const hundredths = Math.round((roundToCents(amount ?? 0) % 1) * 100);
  if (!whole) return null;
  return hundredths > 0 ? `${whole} و${numberFormatter.format(hundredths)}/${numberFormatter.format(100)}` : whole;
}
