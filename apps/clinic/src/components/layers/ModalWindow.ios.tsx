import { useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';
import type { ModalWindowProps } from './Modal.types';

/** A press must not reach the row of a list in whose menu it was made. */
const keepPresses = () => true;

/**
 * An iPhone presents one thing at a time. React Native's own modal wouldn't open while another one leaves, as a form that
 * was chosen in a menu does, and would take the system's pickers with it when it leaves.
 */
export function ModalWindow({ isShown, onShow, children }: ModalWindowProps) {
  const tellShown = useEffectEvent(onShow);
  useEffect(() => {
    if (isShown) tellShown();
  }, [isShown]);
  if (!isShown) return null;
  return (
    <FullWindowOverlay>
      <View className="flex-1" onStartShouldSetResponder={keepPresses}>
        {children}
      </View>
    </FullWindowOverlay>
  );
}
