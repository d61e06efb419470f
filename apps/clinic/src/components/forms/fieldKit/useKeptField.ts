import { useLayoutEffect } from 'react';
import { type UseFieldConfig, useField, useForm } from 'react-final-form';
import { useFieldArray } from 'react-final-form-arrays';
import type { FieldName } from './fieldName';

const ignore = () => undefined;

/** The library resets a field to its initial value when it is mounted again, for example after a phone was turned. */
const useKeptValue = (name: string) => {
  const form = useForm();
  useLayoutEffect(() => {
    if (!form.getFieldState(name)) form.registerField(name, ignore, {}, { silent: true });
  }, [form, name]);
};

/** A field of the form, which keeps what was entered. */
export const useKeptField = <Values, Value>(name: FieldName<Values>, config: UseFieldConfig) => {
  useKeptValue(name);
  return useField<Value>(name, config);
};

/** The same for a list of fields. */
export const useKeptFieldArray = <Values>(name: FieldName<Values>, config?: Parameters<typeof useFieldArray>[1]) => {
  useKeptValue(name);
  return useFieldArray(name, config);
};
