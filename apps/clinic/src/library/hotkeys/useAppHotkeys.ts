import { type AppHotkeyName, type AppHotkeys, type AppHotkeysStore, resolveAppHotkey } from './appHotkeys';
import { useAppHotkeysStoreState } from './hotkeysContext';
import { type HotkeyRegistrationView, useHotkeyRegistrations } from './useHotkeyState';

const requireAppHotkeysStore = (store: AppHotkeysStore | null, message: string) => {
  if (!store) throw new Error(message);
  return store;
};

/** The catalogue of the application's hotkeys. */
export const useAppHotkeys = () =>
  requireAppHotkeysStore(useAppHotkeysStoreState(), 'useAppHotkeys requires a HotkeysProvider with an appHotkeys prop')
    .appHotkeys;

/** The catalogue with the keys that each hotkey has now, and whether anything on screen answers them. */
const getList = (store: AppHotkeysStore, registrations: readonly HotkeyRegistrationView[]) =>
  (Object.entries(store.appHotkeys) as [AppHotkeyName, AppHotkeys[AppHotkeyName]][]).map(([name, { label }]) => ({
    name,
    label,
    ...resolveAppHotkey(name, store),
    isActive: registrations.some(({ hotkey, isActive }) => hotkey === name && isActive),
  }));

export const useAppHotkeyList = () => {
  const store = requireAppHotkeysStore(
    useAppHotkeysStoreState(),
    'useAppHotkeyList requires a HotkeysProvider with an appHotkeys prop',
  );
  return getList(store, useHotkeyRegistrations());
};

const bindCustomHotkeyActions = (getStore: () => AppHotkeysStore) => ({
  /** Null leaves the hotkey without keys. */
  setCustomHotkey: (name: AppHotkeyName, hotkey: string | null) =>
    getStore().customHotkeys$.set((custom) => ({ ...custom, [name]: hotkey })),
  /** Back to the keys of the catalogue. */
  resetCustomHotkey: (name: AppHotkeyName) => getStore().customHotkeys$.set(({ [name]: _, ...others }) => others),
});

/** The keys that the user has chosen for the application's hotkeys, and how to change them. */
export const useCustomHotkeys = () => {
  const store = requireAppHotkeysStore(
    useAppHotkeysStoreState(),
    'useCustomHotkeys requires a HotkeysProvider with an appHotkeys prop',
  );
  return { customHotkeys: store.customHotkeys$.peek(), ...bindCustomHotkeyActions(() => store) };
};
