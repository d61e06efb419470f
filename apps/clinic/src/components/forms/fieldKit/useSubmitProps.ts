import type { FormApi } from 'final-form';
import { useEffect, useEffectEvent } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { showFirstError } from '../showFirstError';
import { useFieldErrors } from './useFieldErrors';

/** Saves a valid form; otherwise shows the errors, also that of the field with the focus. */
export const saveForm = async (form: FormApi) => {
  if (form.getState().submitting) return;
  form.mutators.forgetRefusal?.();
  await form.submit();
  const { hasValidationErrors, hasSubmitErrors } = form.getState();
  if (hasValidationErrors || hasSubmitErrors) showFirstError();
};

/** The props of a save button. */
export const useSubmitProps = (onSaved?: () => void) => {
  const form = useForm();
  const { submitting, valid, hasSubmitErrors } = useFormState({
    subscription: { submitting: true, valid: true, hasSubmitErrors: true },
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
    isDisabled: !submitting && !valid && !hasSubmitErrors && hasShownErrors,
    onPress: () => saveForm(form),
  };
};
