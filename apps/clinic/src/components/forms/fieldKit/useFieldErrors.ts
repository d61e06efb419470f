import { useForm, useFormState } from 'react-final-form';

/**
 * The errors that are to be shown now, by field name: of fields that were changed and left, and after a refused save of
 * all. Somebody who has not written anything yet is not told off: a form begins in a field of its own choice, and not
 * everybody begins there.
 */
export const useFieldErrors = (): Readonly<Record<string, string>> => {
  const form = useForm();
  useFormState({ subscription: { errors: true, submitErrors: true, touched: true, active: true, submitFailed: true } });
  const shown: Record<string, string> = {};
  for (const name of form.getRegisteredFields()) {
    const field = form.getFieldState(name);
    const isStale = field?.dirtySinceLastSubmit;
    const error = field?.error ?? (isStale ? undefined : field?.submitError);
    const isDue = (field?.touched && field.modified && !field.active) || field?.submitFailed;
    if (typeof error === 'string' && error && isDue) shown[name] = error;
  }
  return shown;
};
