import { useLayoutEffect } from 'react';
import { type UseFieldConfig, useField, useForm } from 'react-final-form';

const ignore = () => undefined;

/**
 * A field of the form. The library's own gives a field its first value again whenever it is drawn anew, as when a
 * phone is turned; this one keeps what was entered.
 */
export const useKeptField = <Value>(name: string, config: UseFieldConfig) => {
  const form = useForm();
  useLayoutEffect(() => {
    if (!form.getFieldState(name)) form.registerField(name, ignore, {}, { silent: true });
  }, [form, name]);
  return useField<Value>(name, config);
};
