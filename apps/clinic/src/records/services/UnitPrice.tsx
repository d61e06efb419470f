import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { parsePricingUnit, pricingUnitLabel } from './unitPricing';

type Props = {
  /** The service's price in the clinic's or lab's price list. */
  price: { amount?: number | null; currency?: string | null; unit?: string | null } | undefined;
  kind: 'service' | 'lab_service';
  toothCount: number;
};

/** Shown below a treatment's price: the price per tooth, and the number of teeth. */
export function UnitPrice({ price, kind, toothCount }: Props) {
  const { numberFormatter } = useLocale();
  if (!price?.currency || price.amount == null || parsePricingUnit(price.unit) !== 'tooth') return null;
  return (
    <>
      <StyledCurrency amount={price.amount} currency={price.currency} size="xs" sensitive={false} />
      <Text className="text-typography-500 text-xs">
        {` ${pricingUnitLabel(price.unit, kind)}${toothCount > 1 ? ' × ' : ''}`}
      </Text>
      {toothCount > 1 && <Text className="font-num text-xs">{numberFormatter.format(toothCount)}</Text>}
    </>
  );
}
