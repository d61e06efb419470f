import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import type { KeyPress } from '#/device/keyboard';
import { type AppHotkeysStore, isAppHotkey, resolveAppHotkey } from './appHotkeys';
import { createHotkeyBindings, type HotkeyDefinition, type HotkeyOptions, type PreparedHotkey } from './hotkeyManager';
import { useAppHotkeysStoreState, useDefaultHotkeysOptions } from './hotkeysContext';

/** Finds the keys of each hotkey, and the options that hold for it: its own come first, the provider's last. */
const prepareHotkeyDefinitions = (
  definitions: readonly HotkeyDefinition[],
  options: (HotkeyOptions | undefined)[],
  appHotkeysStore: AppHotkeysStore | null,
): PreparedHotkey[] =>
  definitions.map((definition) => ({
    ...definition,
    combination: isAppHotkey(definition.hotkey)
      ? resolveAppHotkey(definition.hotkey, appHotkeysStore).hotkey
      : definition.hotkey,
    options: Object.assign({}, ...options, definition.options),
  }));

/** Binds keys of a physical keyboard for as long as the calling screen is in front. */
export const useHotkeys = (definitions: readonly HotkeyDefinition[], commonOptions?: HotkeyOptions) => {
  const [{ update, destroy }] = useState(createHotkeyBindings);
  const isFocused = useIsFocused();
  const latest = useRef(definitions);
  latest.current = definitions;
  const defaults = useDefaultHotkeysOptions().hotkey;
  // Without the callbacks, which are new at every render.
  const shape = JSON.stringify(
    prepareHotkeyDefinitions(definitions, [defaults, commonOptions], useAppHotkeysStoreState()),
  );

  useEffect(() => {
    if (!isFocused) return;
    const prepared: Omit<PreparedHotkey, 'callback'>[] = JSON.parse(shape);
    update(
      prepared.map((hotkey, index) => ({ ...hotkey, callback: (press) => latest.current[index]?.callback(press) })),
    );
    return destroy;
  }, [update, destroy, isFocused, shape]);
};

/**
 * Binds one combination of keys.
 *
 *     useHotkey('Mod+F', (press) => { press.preventDefault(); search.current?.focus(); });
 */
export const useHotkey = (hotkey: string, callback: (press: KeyPress) => void, options?: HotkeyOptions) =>
  useHotkeys([{ hotkey, callback, options }]);
