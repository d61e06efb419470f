/*
 * Renders the amount and the currency of a treatment as two form fields that depend on each other.
 * The amount field reads the currency from the form, so a newly chosen one shows there at once.
 * The currency field takes its options from the payments if there are any, and otherwise from the
 * options for the stored currency. Its validator reads the amount back from the form, so that the
 * two are checked as a pair.
 */
import { useEffect } from 'react';
import { useForm } from 'react-final-form';
import { SelectField } from '#/components/forms/fieldKit/choiceFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { MathNumberInputField } from '#/components/forms/fieldKit/valueFields';
import { currencyPairingError, isBlank, type Validator } from '#/components/forms/validators';
import {
  buildCurrencySelectItems,
  ensureSelectedCurrencyOption,
  useAllCurrencyOptions,
  useCurrencyOptionsForRecord,
} from '#/components/money/currencyOptions';
import { UnitPrice } from '#/records/services/UnitPrice';
import type { AmountValue } from '#/utils/evaluateExpression';
import type { ServicePrice } from './servicePrice';
import type { TreatmentRecord } from './treatmentRecord';

type AmountProps = {
  service: ServicePrice | undefined;
  toothCount: number;
  readOnly: boolean;
  isOptional: boolean;
  validate: Validator<AmountValue>;
};

/** The price of the whole treatment, with the service's price per tooth below. */
export const AmountField = ({ service, toothCount, readOnly, isOptional, validate }: AmountProps) => (
  <MathNumberInputField<TreatmentRecord>
    name="amount"
    label="المبلغ"
    currency={useFormValue<string>('currency')}
    isOptional={isOptional}
    readOnly={readOnly}
    validate={validate}
    helperText={<UnitPrice price={service} kind="service" toothCount={toothCount} />}
    testID="treatment-amount"
  />
);

type CurrencyProps = {
  storedCurrency: string | null | undefined;
  /** The currencies that existing payments allow; undefined if there are no payments. */
  possible: readonly string[] | undefined;
  readOnly: boolean;
  onChoose: (currency: string) => void;
};

/** The treatment's currency. It is fixed once there are payments, because the remaining amount is calculated in it. */
export function CurrencyField({ storedCurrency, possible, readOnly, onChoose }: CurrencyProps) {
  const form = useForm<TreatmentRecord>();
  const currency = useFormValue<string>('currency');
  const enabled = useCurrencyOptionsForRecord({ currency: storedCurrency });
  const all = useAllCurrencyOptions();
  // An empty `possible` list would offer nothing, whereas undefined means that payments set no
  // limit.
  const options = possible ? all.filter(({ value }) => possible.includes(value)) : enabled;
  // Set when there is no real choice: with `['EUR']` it is EUR, with two options undefined.
  const only = options.length === 1 ? options[0]?.value : undefined;
  const isMissing = !isBlank(useFormValue('amount')) && !currency;
  // Fills in the sole option once there is an amount without a currency. It writes straight to the
  // form, not through `onChoose`. After the change `isMissing` is false, so the effect does not
  // repeat itself.
  useEffect(() => {
    if (isMissing && only) form.change('currency', only);
  }, [form, isMissing, only]);
  return (
    <SelectField<TreatmentRecord>
      name="currency"
      label="العملة"
      placeholder="اختيار"
      items={buildCurrencySelectItems(ensureSelectedCurrencyOption(options, currency, all), false)}
      searchable="never"
      clearable={false}
      readOnly={readOnly || (possible !== undefined && currency === only)}
      onChoose={(item) => item?.key && onChoose(item.key)}
      validate={(code: string) => currencyPairingError(form.getState().values.amount, code)}
      helperText={possible && 'لا تتغيّر بعد قبض دفعة'}
      testID="treatment-currency"
    />
  );
}
