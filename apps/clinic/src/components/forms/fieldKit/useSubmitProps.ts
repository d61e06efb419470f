import { useForm, useFormState } from 'react-final-form';
import { useFieldErrors } from './useFieldErrors';

/** What a save button needs: whether it can be pressed, and what a press does. */
export const useSubmitProps = (onSaved?: () => void) => {
  const form = useForm();
  const { submitting, valid, hasSubmitErrors } = useFormState({
    subscription: { submitting: true, valid: true, hasSubmitErrors: true, hasValidationErrors: true },
  });
  const hasShownErrors = Object.keys(useFieldErrors()).length > 0;
  return {
    isLoading: submitting,
    isDisabled: !submitting && !valid && !hasSubmitErrors && hasShownErrors,
    onPress: async () => {
      const state = form.getState();
      if (state.submitting) return;
      if (state.hasSubmitErrors || !state.hasValidationErrors) {
        await form.submit();
        if (form.getState().submitSucceeded) onSaved?.();
        return;
      }
      // Left all at once, the fields show what is missing.
      form.batch(() => {
        for (const name of form.getRegisteredFields()) form.blur(name as never);
      });
    },
  };
};
