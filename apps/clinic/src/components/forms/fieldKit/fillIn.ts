import type { FormApi } from 'final-form';
import { isSameContent } from '#/utils/isSameContent';
import { changeValues } from './changeValues';
import type { FormValues } from './EnhancedForm';

const filledIn = new WeakMap<object, FormValues>();

/**
 * Changes values of a form on somebody's behalf, as a chair that goes with the chosen doctor. They are saved like any
 * others, but are no reason to ask before the form is left.
 */
export const fillIn = <Values extends object>(form: FormApi<Values>, values: Partial<NoInfer<Values>>) => {
  filledIn.set(form, { ...filledIn.get(form), ...values });
  changeValues(form, values);
};

/** Whether somebody entered what a field holds. */
export const isEntered = <Values extends object>(form: FormApi<Values>, name: keyof Values & string): boolean => {
  const { dirtyFields = {}, values } = form.getState();
  const filled = filledIn.get(form) ?? {};
  return name in dirtyFields && !(name in filled && isSameContent(values[name], filled[name]));
};

/** Whether the form holds what somebody entered and would lose. */
export const hasEntries = (form: FormApi<FormValues>): boolean =>
  Object.keys(form.getState().dirtyFields ?? {}).some((name) => isEntered(form, name));
