import { FORM_ERROR, type FormApi } from 'final-form';
import { useRef } from 'react';
import type { FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { explainFailure } from '#/library/explainFailure';
import type { PaymentFormValues } from './quickPaymentForm';

/** The values once it is known who gets how much of the amount. */
const whenSharedOut = <Values extends PaymentFormValues>(form: FormApi<FormValues>) =>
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
  /** Records all of it, or nothing. What it gives back tells of it, and can't undo it any more. */
  save: (values: Values) => Promise<() => void>;
  onFailure: (error: unknown) => void;
  onClose: () => void;
};

/** Records a payment once for each opening of its form, however often it is pressed. */
export const useSavePayment = <Values extends PaymentFormValues>({
  validate,
  save,
  onFailure,
  onClose,
}: Options<Values>) => {
  const savedForm = useRef<FormApi<FormValues>>(undefined);
  return async (_typed: FormValues, form: FormApi<FormValues>) => {
    if (savedForm.current === form) return undefined;
    const values = await whenSharedOut<Values>(form);
    const errors = validate(values);
    if (Object.keys(errors).length > 0) return errors;
    let tell: () => void;
    try {
      tell = await save(values);
      savedForm.current = form;
    } catch (error) {
      onFailure(error);
      return { [FORM_ERROR]: explainFailure(error, 'حدث خطأ أثناء حفظ الدفعة') };
    }
    onClose();
    tell();
    return undefined;
  };
};
