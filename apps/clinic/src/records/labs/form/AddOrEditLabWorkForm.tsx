/*
 * Shows the fields of a lab work item and keeps service, name and cost in step. Choosing a service
 * runs `applyService`, which fills in the values that come with it; the chosen ID then starts a
 * live query for its price. That price, multiplied out for the teeth by `listedPrice`, feeds the
 * cost field's validation and the conversion when another currency is chosen. Values live in the
 * surrounding form, which must hold a `LabWorkRecord`.
 */
import { type RefObject, useMemo } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { AmountCurrencyField } from '#/components/forms/fieldKit/AmountCurrencyField';
import { changeValues } from '#/components/forms/fieldKit/changeValues';
import { fillIn, isEntered } from '#/components/forms/fieldKit/fillIn';
import { TextAreaField, TextField } from '#/components/forms/fieldKit/textFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { required } from '#/components/forms/validators';
import { useCurrencyOptionsForRecord } from '#/components/money/currencyOptions';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { usePriceInCurrency } from '#/records/money/rates/usePriceInCurrency';
import { createBuildLabServicePriceQuery } from '#/records/services/createBuildLabServicePriceQuery';
import { UnitPrice } from '#/records/services/UnitPrice';
import { listedPrice } from '#/records/treatments/form/servicePrice';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import type { LabServiceItem } from '../services/labServiceItem';
import { LabServiceComboboxField } from './LabServiceComboboxField';
import { type LabWorkRecord, valuesOfLabService } from './labWorkRecord';

type Props = {
  initialFocusRef: RefObject<{ focus: () => void } | null>;
  /** The number of the treatment's teeth, by which some services are priced. */
  toothCount: number;
  /** Makes the cost read-only, for members who may not see prices. */
  isCostKept: boolean;
};

/** The fields of lab work, for a form that holds a `LabWorkRecord`. */
export function AddOrEditLabWorkForm({ initialFocusRef, toothCount, isCostKept }: Props) {
  const form = useForm<LabWorkRecord>();
  // The record as it was when the form opened. It is kept apart from the current values because
  // the stored service and currency must remain on offer after the user has chosen others.
  const opened = useFormState({ subscription: { initialValues: true } }).initialValues as LabWorkRecord;
  const defaultCurrency = useDefaultCurrency();
  const currencyOptions = useCurrencyOptionsForRecord({ currency: opened.cost_currency });
  const serviceId = useFormValue<string>('lab_service_id');
  // Memoised by service, so that a new query is built when the service changes and not on each
  // render. Without a service, `skipToken` keeps the query from running.
  const buildPrice = useMemo(() => (serviceId ? createBuildLabServicePriceQuery(serviceId) : skipToken), [serviceId]);
  // Undefined while no service is chosen or its price has not been loaded, so the code below has
  // to cope without a price.
  const price = useLiveQuery(buildPrice, 'lab-work-form:price').data?.[0];

  // The current values, not the opened ones: these are what a change of currency starts from.
  const cost = { amount: useFormValue<AmountValue>('cost_amount'), currency: useFormValue<string>('cost_currency') };
  // `isNeeded` and `validate` come from the same hook, so the field is marked optional exactly
  // when `isNeeded` is false.
  const { amountIn, validate, isNeeded } = usePriceInCurrency(price && listedPrice(price, toothCount), cost.currency);

  // Separates the cost from the other values of the service, because the two are written under
  // different conditions. It gets `opened` as well, so the values can depend on what the record
  // held at first.
  const applyService = (service: LabServiceItem) => {
    const { cost_amount, cost_currency, ...rest } = valuesOfLabService(service, {
      opened,
      toothCount,
      defaultCurrency,
    });
    changeValues(form, rest);
    // Members who may not see prices can still choose another service, but the cost in the form
    // must then stay as it was; writing it here would get round the disabled field.
    if (!isCostKept) fillIn(form, { cost_amount, cost_currency });
  };

  return (
    <>
      <LabServiceComboboxField
        ref={initialFocusRef}
        keepLabServiceId={opened.lab_service_id || null}
        onChoose={applyService}
      />
      <TextField<LabWorkRecord>
        name="name"
        label="اسم العمل"
        placeholder="مثل: تاج زيركون على الرحى الأولى"
        validate={required}
        testID="lab-work-name"
      />
      <AmountCurrencyField<LabWorkRecord>
        label="التكلفة"
        isOptional={!isNeeded}
        amountName="cost_amount"
        currencyName="cost_currency"
        currencyOptions={currencyOptions}
        validateAmount={validate}
        onChooseCurrency={(chosen) => {
          // `isTyped` tells the conversion whether the amount was entered by the user or filled in
          // by the form, which only the form's state can tell.
          const next = amountIn(chosen, { ...cost, isTyped: isEntered(form, 'cost_amount') });
          // Writes only a different amount, and by `fillIn` rather than as typed input, so the
          // next change of currency can still tell the two apart.
          if (next !== cost.amount) fillIn(form, { cost_amount: readAmount(next) });
        }}
        isDisabled={isCostKept}
        helperText={<UnitPrice price={price} kind="lab_service" toothCount={toothCount} />}
        testID="lab-work-cost"
      />
      <TextAreaField<LabWorkRecord>
        name="notes"
        label="ملاحظات"
        placeholder="مثل: اللون A2"
        isOptional
        testID="lab-work-notes"
      />
    </>
  );
}
