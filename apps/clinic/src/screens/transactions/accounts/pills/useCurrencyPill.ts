import Coins from 'lucide-react-native/icons/coins';
import { useCurrencyFormatters } from '#/components/money/currencyOptions';
import type { QuickActionPillGroup } from '#/components/pills/QuickActionPills.types';
import { ALL_CURRENCIES_VALUE, CURRENCY_PREFIX } from './currencySelection';

const ALL_CURRENCIES_LABEL = 'كل العملات';

/** The pill that filters an account by currency. It has no items where only one currency is used. */
export const useCurrencyPill = (currencies: readonly string[]): QuickActionPillGroup => {
  const { currencyLabel } = useCurrencyFormatters();
  const all = { value: ALL_CURRENCIES_VALUE, label: ALL_CURRENCIES_LABEL, isDefault: true, isFollowedByDivider: true };
  return {
    kind: 'group',
    label: ALL_CURRENCIES_LABEL,
    icon: Coins,
    items:
      currencies.length > 1
        ? [all, ...currencies.map((code) => ({ value: CURRENCY_PREFIX + code, label: currencyLabel(code) }))]
        : [],
  };
};
