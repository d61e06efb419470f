import { getIn } from 'final-form';
import { useCallback, useSyncExternalStore } from 'react';
import { useForm } from 'react-final-form';

/**
 * What another field holds, or what `read` takes from that. Only a change of it draws anew; nothing is registered that
 * would judge the field's value.
 *
 *     const currency = useFormValue<string>('currency');
 */
export const useFormValue = <Value, Read = Value | null | undefined>(
  name: string,
  read: (value: Value | null | undefined) => Read = (value) => value as Read,
): Read => {
  const form = useForm();
  const subscribe = useCallback((listener: () => void) => form.subscribe(listener, { values: true }), [form]);
  const readCurrent = () => read(getIn(form.getState().values, name) as Value | null | undefined);
  return useSyncExternalStore(subscribe, readCurrent, readCurrent);
};
