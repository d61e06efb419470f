import { getIn } from 'final-form';
import { useCallback, useSyncExternalStore } from 'react';
import { useForm } from 'react-final-form';

/**
 * What another field holds. Only a change of that field draws anew; nothing is registered that would judge its value.
 *
 *     const currency = useFormValue<string>('currency');
 */
export const useFormValue = <Value>(name: string): Value | null | undefined => {
  const form = useForm();
  const subscribe = useCallback((listener: () => void) => form.subscribe(listener, { values: true }), [form]);
  const read = () => getIn(form.getState().values, name) as Value | null | undefined;
  return useSyncExternalStore(subscribe, read, read);
};
