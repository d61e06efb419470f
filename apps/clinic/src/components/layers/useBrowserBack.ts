import { useEffect, useEffectEvent } from 'react';
import { createBackHandlers } from './backHandlers';

const openLayers = createBackHandlers();

// Browsers without this interface go back at once, as they always did.
globalThis.navigation?.addEventListener('navigate', (event) => {
  const isPressedBack = event.navigationType === 'traverse' && event.userInitiated && event.cancelable;
  if (isPressedBack && openLayers.handle()) event.preventDefault();
});

/** The browser's back button closes the uppermost layer, as a phone's does, and leaves the page below in place. */
export const useBrowserBack = (isOpen: boolean, onBack: () => void) => {
  const takeBack = useEffectEvent(() => {
    onBack();
    return true;
  });
  useEffect(() => {
    if (!isOpen) return;
    return openLayers.addListener({ name: 'layer', callback: () => takeBack() });
  }, [isOpen]);
};
