import type { Observable } from '@legendapp/state';

/** Names a hotkey of the application, whose keys its users may change: "app:search". */
export type AppHotkeyName = `app:${string}`;
export type AppHotkeys = Readonly<Record<AppHotkeyName, { label: string; hotkey: string }>>;
/** The keys that a user has chosen instead; null where a hotkey is to have none. */
export type CustomHotkeys = Readonly<Record<AppHotkeyName, string | null>>;

export type AppHotkeysStore = { appHotkeys: AppHotkeys; customHotkeys$: Observable<CustomHotkeys> };

export const isAppHotkey = (hotkey: string): hotkey is AppHotkeyName => hotkey.startsWith('app:');

/** The keys that a name stands for now; null where it has none. */
export const resolveAppHotkey = (name: AppHotkeyName, store: AppHotkeysStore | null) => {
  const custom = store?.customHotkeys$.get()[name];
  return { hotkey: custom === undefined ? (store?.appHotkeys[name]?.hotkey ?? null) : custom };
};
