import type { FormApi } from 'final-form';
import { useEffect, useEffectEvent } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { useFieldErrors } from './useFieldErrors';

/** Saves what can be saved, and shows what is missing else. */
export const saveForm = async (form: FormApi) => {
  const { submitting, hasSubmitErrors, hasValidationErrors } = form.getState();
  if (submitting) return;
  if (hasSubmitErrors || !hasValidationErrors) {
    await form.submit();
    return;
  }
  // Left all at once, the fields show what is missing.
  form.batch(() => {
    for (const name of form.getRegisteredFields()) form.blur(name as never);
  });
};

/** What a save button needs: whether it can be pressed, and what a press does. */
export const useSubmitProps = (onSaved?: () => void) => {
  const form = useForm();
  const { submitting, valid, hasSubmitErrors } = useFormState({
    subscription: { submitting: true, valid: true, hasSubmitErrors: true, hasValidationErrors: true },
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
