import type { FieldState } from 'final-form';
import { useForm, useFormState } from 'react-final-form';

/**
 * The error that a field should show now: after it was changed and left, or after saving has failed. Leaving an
 * unchanged field shows none: the form itself may have put the focus there, and people may begin elsewhere.
 */
export const dueErrorOf = (field: Partial<FieldState<unknown>> | undefined): string | undefined => {
  const error = field?.error ?? (field?.dirtySinceLastSubmit ? undefined : field?.submitError);
  const isDue = (field?.touched && field.modified && !field.active) || field?.submitFailed;
  return typeof error === 'string' && error && isDue ? error : undefined;
};

/** The errors that should be shown now, by field name. The caller renders again whenever any field's error changes. */
export const useFieldErrors = (): Readonly<Record<string, string>> => {
  const form = useForm();
  useFormState({ subscription: { errors: true, submitErrors: true, touched: true, active: true, submitFailed: true } });
  const shown: Record<string, string> = {};
  for (const name of form.getRegisteredFields()) {
    const error = dueErrorOf(form.getFieldState(name));
    if (error) shown[name] = error;
  }
  return shown;
};
