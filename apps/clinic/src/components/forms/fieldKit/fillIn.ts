import type { FormApi } from 'final-form';
import { isSameContent } from '../../../utils/isSameContent';
import type { FormValues } from './EnhancedForm';

const filledIn = new WeakMap<object, FormValues>();

/**
 * Changes values of a form on somebody's behalf, as a chair that goes with the chosen doctor. They are saved like any
 * others, but are no reason to ask before the form is left.
 */
export const fillIn = (form: FormApi<FormValues>, values: FormValues) => {
  filledIn.set(form, { ...filledIn.get(form), ...values });
  form.batch(() => {
    for (const [name, value] of Object.entries(values)) form.change(name, value);
  });
};

/** Whether the form holds what somebody entered and would lose. */
export const hasEntries = (form: FormApi<FormValues>): boolean => {
  const { dirtyFields = {}, values } = form.getState();
  const filled = filledIn.get(form) ?? {};
  return Object.keys(dirtyFields).some((name) => !(name in filled && isSameContent(values[name], filled[name])));
};
