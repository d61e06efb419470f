import { useValue } from '@legendapp/state/react';
import { useEffect, useMemo } from 'react';
import { keyboard } from '#/device/keyboard';
import { createFormatForDisplay } from './formatForDisplay';
import { useDefaultHotkeysOptions } from './hotkeysContext';
import { getKeyboardLayoutStore, loadKeyboardLayout } from './keyboardLayout';

/** What is printed on the keys of this device, by their place; null where nobody can tell. */
export const useKeyboardLayout = () => {
  const isEnabled = useDefaultHotkeysOptions().keyboardLayout !== false;
  useEffect(() => {
    if (isEnabled) void loadKeyboardLayout();
  }, [isEnabled]);
  return useValue(() => (isEnabled ? getKeyboardLayoutStore().get() : null));
};

/** Names hotkeys as they are written on this device's keyboard. */
export const useFormatForDisplay = () => {
  const platform = useDefaultHotkeysOptions().platform ?? keyboard.platform;
  const layout = useKeyboardLayout();
  return useMemo(
    () =>
      createFormatForDisplay(
        () => platform,
        () => layout,
      ),
    [platform, layout],
  );
};
