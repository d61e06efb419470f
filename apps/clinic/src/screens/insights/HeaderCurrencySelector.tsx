import { CurrencySelectV2 } from '#/components/money/CurrencySelect';
import { useCurrencyOptionsFor } from '#/components/money/currencyOptions';
import { useViewCurrencies } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { insightsOptions } from './insightsOptions';

/** Chooses the currency into which all amounts are converted, where the clinic works with more than one. */
export function HeaderCurrencySelector({ value }: { value: string }) {
  // The header has room for the currency's whole name.
  const options = useCurrencyOptionsFor(useViewCurrencies()).map((option) => ({
    ...option,
    narrowLabel: option.label,
  }));
  if (options.length <= 1) return null;
  return (
    <CurrencySelectV2
      size="sm"
      className="bg-background-0"
      value={value}
      options={options}
      conversionMode="forced"
      onChange={(code) => insightsOptions.selectedCurrency.set(String(code))}
      testID="insights-currency"
    />
  );
}
