import { useValue } from '@legendapp/state/react';
import { useEffect, useEffectEvent } from 'react';
import { Keyboard, View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';
import { isSystemSheetOpen$ } from '#/device/systemSheets';
import { mergeClasses } from '#/utils/mergeClasses';
import type { ModalWindowProps } from './Modal.types';

/** A press must not reach the row of a list in whose menu it was made. */
const keepPresses = () => true;

/**
 * An iPhone presents one thing at a time. React Native's own modal wouldn't open while another one leaves, as a form that
 * was chosen in a menu does, and would take the system's pickers with it when it leaves. This one lies over all that the
 * system presents, and can't be seen meanwhile.
 */
export function ModalWindow({ isShown, onShow, children }: ModalWindowProps) {
  const isHidden = useValue(isSystemSheetOpen$);
  const tellShown = useEffectEvent(onShow);
  useEffect(() => {
    if (!isShown) return;
    // Else the one of a field beneath would stay in the way.
    Keyboard.dismiss();
    tellShown();
  }, [isShown]);
  if (!isShown) return null;
  return (
    <FullWindowOverlay unstable_accessibilityContainerViewIsModal={!isHidden}>
      <View
        className={mergeClasses('flex-1', isHidden && 'opacity-0')}
        pointerEvents={isHidden ? 'none' : 'auto'}
        onStartShouldSetResponder={keepPresses}
      >
        {children}
      </View>
    </FullWindowOverlay>
  );
}
