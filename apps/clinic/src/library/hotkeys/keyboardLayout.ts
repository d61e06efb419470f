import { ObservableHint, type OpaqueObject, observable } from '@legendapp/state';
import { keyboard } from '#/device/keyboard';

/** What is printed on the keys, by their place; null where nobody can tell. */
const layout$ = observable<OpaqueObject<ReadonlyMap<string, string>> | null>(null);
export const getKeyboardLayoutStore = () => layout$;

let loading: Promise<void> | undefined;
export const loadKeyboardLayout = () => {
  loading ??= keyboard.readLayout().then(
    (layout) => layout$.set(layout && ObservableHint.opaque(layout)),
    // Hotkeys are named as on most keyboards then.
    () => {},
  );
  return loading;
};
