import { getIn } from 'final-form';
import { useMemo, useSyncExternalStore } from 'react';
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
  const store = useMemo(() => {
    // Kept, since the form compares all its fields whenever it is asked for its state.
    let { values } = form.getState();
    return {
      subscribe: (listener: () => void) =>
        form.subscribe(
          (state) => {
            values = state.values;
            listener();
          },
          { values: true },
        ),
      read: () => values,
    };
  }, [form]);
  const readCurrent = () => read(getIn(store.read(), name) as Value | null | undefined);
  return useSyncExternalStore(store.subscribe, readCurrent, readCurrent);
};
