import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/** While `isTaken`, Android's back button calls `onBack` instead of leaving the screen. */
export const useBackPress = (isTaken: boolean, onBack: () => void) => {
  const goBack = useEffectEvent(() => {
    onBack();
    return true;
  });
  useEffect(() => {
    if (!isTaken) return;
    const { remove } = BackHandler.addEventListener('hardwareBackPress', () => goBack());
    return remove;
  }, [isTaken]);
};
