import { useValue } from '@legendapp/state/react';
import { isAppHotkey, resolveAppHotkey } from './appHotkeys';
import { getHotkeyManager, getKeyStateTracker, isActive, type PreparedHotkey } from './hotkeyManager';
import { useAppHotkeysStoreState } from './hotkeysContext';
import { type HeldModifiersOptions, matchesHeldModifiers } from './matchesHeldModifiers';

const { heldKeys$, isKeyHeld } = getKeyStateTracker();
const { getHotkeys, scopes$, hasActiveRegistration } = getHotkeyManager();

/** What the held keys type, as "Control" and "k". */
export const useHeldKeys = (): readonly string[] => Object.values(useValue(heldKeys$));
/** Their places on the keyboard, the same on every layout: "ControlLeft", "KeyK". */
export const useHeldKeyCodes = (): readonly string[] => Object.keys(useValue(heldKeys$));
export const useKeyHold = (key: string) => useValue(() => isKeyHeld(key));

const getHotkeyRegistrationViews = (registrations: readonly PreparedHotkey[]) =>
  registrations.map((registration) => ({
    hotkey: registration.hotkey,
    combination: registration.combination,
    isActive: isActive(registration),
  }));
export type HotkeyRegistrationView = ReturnType<typeof getHotkeyRegistrationViews>[number];

/** All hotkeys that components bind now, the latest last. */
export const useHotkeyRegistrations = () => useValue(() => getHotkeyRegistrationViews(getHotkeys()));
/** The scopes that were entered, the latest last: only its hotkeys work. */
export const useHotkeyScopesState = (): readonly string[] => useValue(scopes$);

/** Whether to show a hotkey's hint now: somebody binds it, and its modifiers are held. */
export const useHotkeyHint = (hotkey: string, options?: HeldModifiersOptions) => {
  const store = useAppHotkeysStoreState();
  const combination = isAppHotkey(hotkey) ? resolveAppHotkey(hotkey, store).hotkey : hotkey;
  return useValue(
    () =>
      combination !== null &&
      hasActiveRegistration(hotkey) &&
      matchesHeldModifiers(combination, Object.values(heldKeys$.get()), options),
  );
};
