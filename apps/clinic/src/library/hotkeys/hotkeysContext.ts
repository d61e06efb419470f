import { useValue } from '@legendapp/state/react';
import { createContext, useContext } from 'react';
import type { AppHotkeysStore } from './appHotkeys';
import type { HotkeyRecorderOptions } from './HotkeyRecorder';
import type { Platform } from './hotkey';
import type { HotkeyOptions } from './hotkeyManager';

export type DefaultHotkeysOptions = {
  /** Hotkeys are named as on this platform instead of the device's own. */
  platform?: Platform;
  /** False: they are named without asking what is printed on the keys. */
  keyboardLayout?: boolean;
  hotkey?: HotkeyOptions;
  hotkeyRecorder?: HotkeyRecorderOptions;
};

type HotkeysContextValue = { defaultOptions: DefaultHotkeysOptions; appHotkeysStore?: AppHotkeysStore | undefined };

export const HotkeysContext = createContext<HotkeysContextValue | undefined>(undefined);
/** Undefined outside a `HotkeysProvider`. */
export const useHotkeysContext = () => useContext(HotkeysContext);

const NONE: DefaultHotkeysOptions = {};
export const useDefaultHotkeysOptions = () => useHotkeysContext()?.defaultOptions ?? NONE;

/** Null without a catalogue of hotkeys. Draws the component again when the user changes their keys. */
export const useAppHotkeysStoreState = () => {
  const store = useHotkeysContext()?.appHotkeysStore ?? null;
  useValue(() => store?.customHotkeys$.get());
  return store;
};
