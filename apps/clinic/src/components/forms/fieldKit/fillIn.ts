import type { FormApi } from 'final-form';
import { isSameContent } from '#/utils/isSameContent';
import { changeValues } from './changeValues';

const filledIn = new WeakMap<object, Record<string, unknown>>();

/** What is going to be saved of forms that are being checked for it. */
const toSave = new WeakMap<object, Record<string, unknown>>();

/**
 * Fills in values of a form automatically, such as the chair of the chosen doctor. They are saved like any
 * others, but are no reason to ask before the form is left.
 */
export const fillIn = <Values extends object>(form: FormApi<Values>, values: Partial<NoInfer<Values>>) => {
  filledIn.set(form, { ...filledIn.get(form), ...values });
  const awaited = toSave.get(form);
  if (awaited) toSave.set(form, { ...awaited, ...values });
  changeValues(form, values);
};

/** Whether the user entered a field's value, rather than `fillIn`. */
export const isEntered = <Values extends object>(form: FormApi<Values>, name: keyof Values & string): boolean => {
  const { dirtyFields = {}, values } = form.getState();
  const filled = filledIn.get(form) ?? {};
  return name in dirtyFields && !(name in filled && isSameContent(values[name], filled[name]));
};

/** Whether the form has unsaved input of the user. */
export const hasEntries = (form: FormApi): boolean =>
  Object.keys(form.getState().dirtyFields ?? {}).some((name) => isEntered(form, name));

/**
 * Waits for the checks of a form that is to be saved. False when somebody has entered something else meanwhile, which may
 * be half of an amount: only another press saves it. What was filled in meanwhile is saved, too.
 */
export const staysDuring = async (form: FormApi, checks: () => Promise<void>): Promise<boolean> => {
  toSave.set(form, form.getState().values);
  await checks();
  const awaited = toSave.get(form) ?? {};
  toSave.delete(form);
  const { values } = form.getState();
  return Object.keys({ ...awaited, ...values }).every((name) => isSameContent(awaited[name], values[name]));
};
