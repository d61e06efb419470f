import { useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import { isSameContent } from '#/utils/isSameContent';

const ignore = () => {};

/** A value that nobody types: it is no reason to ask before the form is left. */
export const useUntypedField = (name: string) => {
  const form = useForm();
  useLayoutEffect(() => form.registerField(name, ignore, {}, { isEqual: () => true }), [form, name]);
};

/** Keeps in the form what follows from its other values, before anything else can be pressed. */
export const useDerivedValue = (name: string, value: unknown) => {
  const form = useForm();
  useUntypedField(name);
  useLayoutEffect(() => {
    if (!isSameContent(form.getState().values[name], value)) form.change(name, value);
  }, [form, name, value]);
};
