import { useEffect } from 'react';
import { useBrowserBack } from '#/components/layers/useBrowserBack';
import { keepPlaceBehind } from '#/device/browserBack';

/** The browser's back button does what the step's does. */
export const useBackPress = (isTaken: boolean, onBack: () => void) => {
  useBrowserBack(isTaken, onBack);
  useEffect(() => {
    if (isTaken) keepPlaceBehind();
  }, [isTaken]);
};
