/*
 * Reads the treatment, currency and payment day from the surrounding form, looks up the
 * treatment's currency with a live query, and passes both currencies with a rate to
 * CrossCurrencyHelper. A rate that keptRate returns for the opened record goes before the closest
 * one found for the payment day. It needs a react-final-form form around it.
 */
import { useMemo } from 'react';
import { useFormState } from 'react-final-form';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { CrossCurrencyHelper } from '#/records/money/rates/CrossCurrencyHelper';
import { useClosestCurrencyRate } from '#/records/money/rates/useClosestCurrencyRate';
import { createBuildTreatmentCurrencyQuery } from './createBuildTreatmentCurrencyQuery';
import { keptRate, type PaymentRecord } from './paymentRecord';

/** The rate at which a payment counts for a treatment that is priced in another currency. */
export function PaymentRateNotice() {
  const { organizationId } = useOrganization();
  const defaultCurrency = useDefaultCurrency();
  // Subscribes to the initial values alone, so the comparison below is with the payment as it was
  // opened, not as it is being typed.
  const opened = useFormState({ subscription: { initialValues: true } }).initialValues as PaymentRecord;
  const treatmentId = useFormValue<string>('treatment_id');
  const currency = useFormValue<string>('currency');
  const paidAt = useFormValue<string>('paid_at');
  // Memoized to give the live query the same builder until an input changes. Without a treatment,
  // skipToken takes its place.
  const build = useMemo(
    () => (treatmentId ? createBuildTreatmentCurrencyQuery(treatmentId, defaultCurrency) : skipToken),
    [treatmentId, defaultCurrency],
  );
  const treatmentCurrency = useLiveQuery(build, 'payment-form:treatment-currency').data?.[0]?.currency;
  const closest = useClosestCurrencyRate({
    organizationId,
    fromCurrency: currency,
    toCurrency: treatmentCurrency,
    paidAt: typeof paidAt === 'string' ? paidAt : null,
  });
  // The closest rate is looked up in either case, because hooks can't be called conditionally.
  const kept = keptRate(opened, { currency, treatment_id: treatmentId });
  return (
    <CrossCurrencyHelper
      state={kept ? { status: 'ok', rate: kept } : closest}
      fromCurrency={currency}
      toCurrency={treatmentCurrency}
      testID="payment-rate"
    />
  );
}
