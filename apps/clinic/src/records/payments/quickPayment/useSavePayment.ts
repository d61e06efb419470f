import { FORM_ERROR, type FormApi } from 'final-form';
import { useRef } from 'react';
import type { FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { explainFailure } from '#/library/explainFailure';
import type { PaymentFormValues } from './quickPaymentForm';

/** Waits until the distribution of the amount is final, and resolves to the form's values. */
const waitForDistribution = <Values extends PaymentFormValues>(form: FormApi<FormValues>) =>
  new Promise<Values>((resolve) => {
    const unsubscribe = form.subscribe(
      ({ values }) => {
        if (values.isSharingOut) return;
        resolve(values as Values);
        queueMicrotask(() => unsubscribe());
      },
      { values: true },
    );
  });

type Options<Values> = {
  validate: (values: Values) => Record<string, string>;
  /**
   * Records all of the payment, or throws. The function that it returns tells of it, and tracks the event; it runs after
   * the form has closed.
   */
  save: (values: Values) => Promise<() => void>;
  onFailure: (error: unknown) => void;
  onClose: () => void;
};

/** Submits a payment form. Each opened form is saved only once, however often the button is pressed. */
export const useSavePayment = <Values extends PaymentFormValues>({
  validate,
  save,
  onFailure,
  onClose,
}: Options<Values>) => {
  const savedForm = useRef<FormApi<FormValues>>(undefined);
  return async (_typed: FormValues, form: FormApi<FormValues>) => {
    if (savedForm.current === form) return undefined;
    const values = await waitForDistribution<Values>(form);
    const errors = validate(values);
    if (Object.keys(errors).length > 0) return errors;
    let tellSaved: () => void;
    try {
      tellSaved = await save(values);
      savedForm.current = form;
    } catch (error) {
      onFailure(error);
      return { [FORM_ERROR]: explainFailure(error, 'حدث خطأ أثناء حفظ الدفعة') };
    }
    onClose();
    tellSaved();
    return undefined;
  };
};
