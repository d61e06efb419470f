/*
 * Reads the form's amount, currency, date and payables, gets the rates for them, and lets
 * `quickPaymentItems` share the amount out. The resulting items and the waiting flag go back into
 * the form, where saving picks them up. While the plan waits for rows that are not loaded yet,
 * further pages are fetched, and each one leads to a new plan.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { useDerivedValue } from '#/components/forms/fieldKit/useDerivedValue';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { conversionFactor } from '#/records/money/rates/conversionFactor';
import { LOADING_RATE } from '#/records/money/rates/currencyRateState';
import { useClosestCurrencyRates } from '#/records/money/rates/useClosestCurrencyRates';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import { NO_PAYABLES, type Payables } from './quickPaymentForm';
import { type PayableRow, quickPaymentItems } from './quickPaymentItems';

type Options = {
  /**
   * Part of what the plan depends on: a function that is new on each render has the plan computed
   * anew each time.
   */
  canPay: (row: PayableRow) => boolean;
  /** The row that is paid off before all others. */
  preselectedId?: string | null;
};

/** Keeps the distribution of the form's amount up to date with the amount, its currency, the rates and the payables. */
export const useQuickPaymentPlan = ({ canPay, preselectedId }: Options) => {
  const defaultCurrency = useDefaultCurrency();
  const amount = readAmount(useFormValue<AmountValue>('amount'));
  const currency = useFormValue<string>('currency') || defaultCurrency;
  const payables = useFormValue<Payables>('treatments') ?? NO_PAYABLES;
  const { items: rows, hasMore, loadMore, loadingState, isArriving } = payables;
  const isOnlyCurrency = Boolean(useFormValue<boolean>('showOnlySelectedCurrency'));
  // Holds what was excluded rather than what was chosen, so rows of later pages start out ticked.
  const [unticked, setUnticked] = useState<ReadonlySet<string>>(new Set());

  const paidAt = useFormValue<string>('paid_at');
  const rates = useClosestCurrencyRates({
    organizationId: useFormValue<string>('organizationId') ?? '',
    fromCurrency: currency,
    toCurrencies: [...new Set(rows.map((row) => row.currency || defaultCurrency))],
    // A date that is still being typed is no text: until it is complete, the payment counts as of now.
    paidAt: typeof paidAt === 'string' ? paidAt : null,
  });
  const isLoading = loadingState === 'loading';
  const plan = useMemo(
    () =>
      quickPaymentItems({
        amount,
        currency,
        defaultCurrency,
        rows,
        isIncomplete: isLoading || hasMore || isArriving,
        // A rate that has not arrived is passed on as loading rather than left undefined.
        factorOf: (code) => conversionFactor(currency, code, rates[code] ?? LOADING_RATE),
        canPay,
        unticked,
        preselectedId,
        isOnlyCurrency,
      }),
    [
      amount,
      currency,
      defaultCurrency,
      rows,
      isLoading,
      hasMore,
      isArriving,
      rates,
      canPay,
      unticked,
      preselectedId,
      isOnlyCurrency,
    ],
  );

  const { isWaiting } = plan;
  useDerivedValue('treatmentAmountsById', plan.items);
  // `useSavePayment` holds a submit back until this is false, so that no half-finished
  // distribution is saved.
  useDerivedValue('isSharingOut', isWaiting);

  // Loads more only if the plan needs it. Since `isLoading` turns this false during a request, the
  // effect runs again once a page is in and the plan still waits.
  const isBeyondLoaded = isWaiting && hasMore && !isLoading;
  useEffect(() => {
    if (isBeyondLoaded) void loadMore();
  }, [isBeyondLoaded, loadMore]);

  // Builds a new set each time, since React skips an update to the same object.
  const toggle = useCallback(
    (id: string, isTicked: boolean) =>
      setUnticked((all) => new Set(isTicked ? [...all].filter((other) => other !== id) : [...all, id])),
    [],
  );
  return { plan, amount, currency, rates, isLoading, hasMore, loadMore, toggle };
};
