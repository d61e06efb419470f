import { useValue } from '@legendapp/state/react';
import { useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';
import { isSystemSheetOpen$ } from '#/device/systemSheets';
import { mergeClasses } from '#/utils/mergeClasses';
import type { ModalWindowProps } from './Modal.types';

/** Stops presses in a row's menu from bubbling to the row. */
const keepPresses = () => true;

/**
 * iOS presents one modal at a time. React Native's own `Modal` wouldn't open while another one closes, as for a form
 * that was chosen in a menu, and would close the system's pickers together with itself. This overlay lies above
 * everything that the system presents, and so is hidden while the system shows something.
 */
export function ModalWindow({ isShown, onShow, children }: ModalWindowProps) {
  const isHidden = useValue(isSystemSheetOpen$);
  const tellShown = useEffectEvent(onShow);
  useEffect(() => {
    if (isShown) tellShown();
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
