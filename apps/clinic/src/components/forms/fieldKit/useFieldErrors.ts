import type { FieldState } from 'final-form';
import { useForm, useFormState } from 'react-final-form';

/**
 * The error of a field that is to be shown now: after it was changed and left, or after a refused save. Somebody who has
 * not written anything yet is not told off: a form begins in a field of its own choice, and not everybody begins there.
 */
export const dueErrorOf = (field: Partial<FieldState<unknown>> | undefined): string | undefined => {
  const error = field?.error ?? (field?.dirtySinceLastSubmit ? undefined : field?.submitError);
  const isDue = (field?.touched && field.modified && !field.active) || field?.submitFailed;
  return typeof error === 'string' && error && isDue ? error : undefined;
};

/** The errors that are to be shown now, by field name. Whoever asks is drawn anew whenever any field has or loses one. */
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
