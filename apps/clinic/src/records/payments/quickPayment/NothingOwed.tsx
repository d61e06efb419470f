/*
 * Explains why no payables are shown, picking one message by a fixed order of checks. A failed
 * load comes first, then a first sync that is still running, then a list emptied by the currency
 * filter, and last the plain case that there is nothing to pay. The currency and the payables come
 * from the surrounding form, so this has to be rendered inside one.
 */
import type { ComponentProps } from 'react';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { useCurrencyFormatters } from '#/components/money/currencyOptions';
import { NonIdealState } from '#/components/NonIdealState';
import { useSystemStatus } from '#/library/data/liveQueries';
import { type CurrencyFilterOptions, useRememberedCurrencyFilter } from './quickPaymentCurrencyFilter';
import { NO_PAYABLES, type Payables } from './quickPaymentForm';
import { type QuickPaymentVariant, quickPaymentTexts } from './quickPaymentTexts';

type Props = {
  variant: QuickPaymentVariant;
  filter: CurrencyFilterOptions;
  error: unknown;
  onRetry: () => void;
  /** Replaces the sentence that all is paid, for a member who can't know that. */
  hint?: string;
  /** Offered if nothing is owed in any currency. */
  action?: ComponentProps<typeof NonIdealState>['action'];
};

/** Shown instead of the list of payables when it is empty; says why it is. */
export function NothingOwed({ variant, filter, error, onRetry, hint, action }: Props) {
  const { isFirstSyncCompleted } = useSystemStatus();
  const { currencyLabel } = useCurrencyFormatters();
  const currency = useFormValue<string>('currency') ?? '';
  // These are the payables before the currency filter: a row here while the visible list is empty
  // means that the filter hid it.
  const { items } = useFormValue<Payables>('treatments') ?? NO_PAYABLES;
  const [, showOnlyCurrency] = useRememberedCurrencyFilter({ ...filter, currency });
  const { plural, empty, settled } = quickPaymentTexts[variant];
  if (error) {
    return (
      <NonIdealState
        variant="compact"
        title={`تعذّر عرض ${plural}`}
        subtitle="بياناتك محفوظة على هذا الجهاز."
        action={{ label: 'إعادة المحاولة', onPress: onRetry }}
      />
    );
  }
  // Before the first sync is done, an empty list proves nothing, so this check has to precede the
  // messages that say nothing is owed.
  if (!isFirstSyncCompleted) return <FirstSyncState variant="compact" name={plural} />;
  if (items.length > 0) {
    return (
      <NonIdealState
        variant="compact"
        title={`${empty} بـ${currencyLabel(currency)}`}
        action={{
          label: `إظهار ${plural} بكل العملات`,
          variant: 'outline',
          onPress: () => showOnlyCurrency(false),
        }}
      />
    );
  }
  return <NonIdealState variant="compact" title={empty} subtitle={hint ?? settled} action={action} />;
}
