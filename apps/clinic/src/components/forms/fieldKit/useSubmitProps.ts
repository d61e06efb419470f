import type { FormApi } from 'final-form';
import { useEffect, useEffectEvent } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { showFirstError } from '../showFirstError';
import { staysDuring } from './fillIn';
import { useFieldErrors } from './useFieldErrors';

/** While a check reads the database, the form still has the errors of what stood there before. */
const awaitChecks = async (form: FormApi) => {
  let stop = () => {};
  await new Promise<void>((resolve) => {
    stop = form.subscribe(({ validating }) => validating || resolve(), { validating: true });
  });
  stop();
};

/** Saves a valid form; otherwise shows the errors, also that of the field with the focus. */
export const saveForm = async (form: FormApi) => {
  if (form.getState().submitting) return;
  form.mutators.forgetRefusal?.();
  if (form.getState().validating && !(await staysDuring(form, () => awaitChecks(form)))) return;
  await form.submit();
  const { hasValidationErrors, hasSubmitErrors } = form.getState();
  if (hasValidationErrors || hasSubmitErrors) showFirstError();
};

/** The props of a save button. */
export const useSubmitProps = (onSaved?: () => void) => {
  const form = useForm();
  const { submitting, validating, valid, hasSubmitErrors } = useFormState({
    subscription: { submitting: true, validating: true, valid: true, hasSubmitErrors: true },
  });
  const hasShownErrors = Object.keys(useFieldErrors()).length > 0;

  const tellSaved = useEffectEvent(() => onSaved?.());
  useEffect(() => {
    // Enter saves too, without a press of the button.
    let wasSubmitting = false;
    return form.subscribe(
      ({ submitting: isSubmitting = false, submitSucceeded }) => {
        const hasEnded = wasSubmitting && !isSubmitting;
        wasSubmitting = isSubmitting;
        if (hasEnded && submitSucceeded) tellSaved();
      },
      { submitting: true, submitSucceeded: true },
    );
  }, [form]);

  return {
    isLoading: submitting,
    isDisabled: !submitting && !validating && !valid && !hasSubmitErrors && hasShownErrors,
    onPress: () => saveForm(form),
  };
};
