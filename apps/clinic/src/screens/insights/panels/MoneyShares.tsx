/*
 * Draws sums of money as a ring with a legend, and their total in the middle. Callers give names,
 * values and colours; the formatted amount beside each legend entry is added here, so the panels
 * about money look alike. Without shares, no total is drawn.
 */
import { useValue } from '@legendapp/state/react';
import { currencySymbol } from '@quorvelane/domain/currencyNames';
import type { LegendItem } from '#/components/charts/Legend';
import { RingWithLegend, ROOM_IN_RING } from '#/components/charts/RingWithLegend';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { textScalar$ } from '#/library/theme/scaling';
import { widthOfWords } from '#/library/theme/textExtent';

/**
 * `endText` is left out because `MoneyShares` fills it from the value and the currency.
 */
type MoneyShare = Omit<LegendItem, 'endText'>;

type Props = { shares: readonly MoneyShare[]; currency: string; showPercentages?: boolean };

/** How sums of money are made up. */
export const MoneyShares = ({ shares, currency, showPercentages }: Props) => (
  <RingWithLegend
    items={shares.map((share) => ({
      ...share,
      endText: <StyledCurrency amount={share.value} currency={currency} size="sm" />,
    }))}
    showPercentages={showPercentages}
  >
    {shares.length > 0 && <Total amount={shares.reduce((sum, { value }) => sum + value, 0)} currency={currency} />}
  </RingWithLegend>
);

/**
 * Must run from large to small: `find` takes the first size that fits.
 */
const SIZES = ['xl', 'lg', 'sm'] as const;

/** The total, as large as the ring has room for it: amounts in old Syrian pounds have many digits. */
function Total({ amount, currency }: { amount: number; currency: string }) {
  const { amountFormatter, locale, sypDisambiguation } = useLocale();
  const scale = useValue(textScalar$);
  const digits = amountFormatter.format(amount);
  // The symbol stands on its own line below, so only the digits are measured. If they are too wide
  // at `xl` and `lg` but fit at `sm`, they get `sm`; if none fits, `xs` is used unmeasured. The
  // user's text scale counts too, so larger text can lead to a smaller step.
  const size = SIZES.find((fitting) => widthOfWords(digits, fitting, scale) <= ROOM_IN_RING) ?? 'xs';
  return (
    <>
      <StyledCurrency amount={amount} currency={currency} isSymbolHidden size={size} bold />
      <Text className="text-typography-500 text-xs">{currencySymbol(currency, locale, sypDisambiguation)}</Text>
    </>
  );
}
