import { useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import { isSameContent } from '#/utils/isSameContent';
import { fillIn } from './fillIn';

const ignore = () => {};

/** Registers a value that the user doesn't enter, so that a change of it doesn't count as unsaved input. */
export const useUntypedField = (name: string) => {
  const form = useForm();
  useLayoutEffect(() => form.registerField(name, ignore, {}, { isEqual: () => true }), [form, name]);
};

/** Keeps a value in the form that is computed from its others. A layout effect updates it before the next press. */
export const useDerivedValue = (name: string, value: unknown) => {
  const form = useForm();
  useUntypedField(name);
  useLayoutEffect(() => {
    if (!isSameContent(form.getState().values[name], value)) fillIn(form, { [name]: value });
  }, [form, name, value]);
};
