import { useEffect } from 'react';
import { useBrowserBack } from '#/components/layers/useBrowserBack';
import { keepPlaceBehind } from '#/device/browserBack';

/** While `isTaken`, the browser's back button calls `onBack` instead of leaving the page. */
export const useBackPress = (isTaken: boolean, onBack: () => void) => {
  useBrowserBack(isTaken, onBack, 'step');
  useEffect(() => {
    if (isTaken) keepPlaceBehind();
  }, [isTaken]);
};
