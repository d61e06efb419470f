import { useLayoutEffect } from 'react';
import { type UseFieldConfig, useField, useForm } from 'react-final-form';
import { useFieldArray } from 'react-final-form-arrays';
import type { FieldName } from './fieldName';

const ignore = () => undefined;

/** Keeps a field registered: final-form resets it when it is mounted again, for example after a phone was turned. */
const useKeptValue = (name: string) => {
  const form = useForm();
  useLayoutEffect(() => {
    if (!form.getFieldState(name)) form.registerField(name, ignore, {}, { silent: true });
  }, [form, name]);
};

/** final-form's `useField`, but the value survives when the field is mounted again. */
export const useKeptField = <Values, Value>(name: FieldName<Values>, config: UseFieldConfig) => {
  useKeptValue(name);
  return useField<Value>(name, config);
};

/** final-form's `useFieldArray`, with the same difference. */
export const useKeptFieldArray = <Values>(name: FieldName<Values>, config?: Parameters<typeof useFieldArray>[1]) => {
  useKeptValue(name);
  return useFieldArray(name, config);
};
