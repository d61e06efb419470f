import { getIn } from 'final-form';
import { useMemo, useSyncExternalStore } from 'react';
import { useForm } from 'react-final-form';

/**
 * The value of another field, or what `read` derives from it. The caller renders only when that changes, and registers
 * no field.
 *
 *     const currency = useFormValue<string>('currency');
 */
export const useFormValue = <Value, Read = Value | null | undefined>(
  name: string,
  read: (value: Value | null | undefined) => Read = (value) => value as Read,
): Read => {
  const form = useForm();
  const store = useMemo(() => {
    // Cached, since `getState` compares all fields of the form at each call.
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
