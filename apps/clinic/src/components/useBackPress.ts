import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/** The phone's own back button does what the step's does, and leaves the first steps only from the first of them. */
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
