/*
 * Builds the footer of the payment form, with a checkbox that narrows the payables to the
 * payment's currency. Currency and payables are read from the form, and the checkbox is left out
 * when a single currency is in play.
 */
import { Footer } from '#/components/forms/fieldKit/FormLayer';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useCurrencyFormatters } from '#/components/money/currencyOptions';
import { useDefaultCurrency, useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { type CurrencyFilterOptions, useQuickPaymentCurrencyFilterField } from './quickPaymentCurrencyFilter';
import { NO_PAYABLES, type Payables } from './quickPaymentForm';
import { type QuickPaymentVariant, quickPaymentTexts } from './quickPaymentTexts';

type Props = CurrencyFilterOptions & { variant: QuickPaymentVariant };

/** The save button of a payment, and a checkbox that hides payables in other currencies. */
export function PaymentFooter({ variant, ...options }: Props) {
  const defaultCurrency = useDefaultCurrency();
  const currency = useFormValue<string>('currency') || defaultCurrency;
  const { items } = useFormValue<Payables>('treatments') ?? NO_PAYABLES;
  const { currencyLabel } = useCurrencyFormatters();
  const filter = useQuickPaymentCurrencyFilterField(options);
  // The hook stands left of || so that it runs on every render. With one currency enabled, a row
  // in another still brings the checkbox; a row without a currency counts as the default one.
  const isUseful =
    useEnabledCurrencies().length > 1 || items.some((row) => (row.currency || defaultCurrency) !== currency);
  const label = `إظهار ${quickPaymentTexts[variant].plural} بـ${currencyLabel(currency)} فقط`;
  return <Footer checkbox={isUseful ? { label, ...filter } : undefined} />;
}
