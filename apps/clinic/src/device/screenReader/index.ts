/*
 * Tells a listener the screen reader's state on phones.
 */
import { AccessibilityInfo } from 'react-native';
import type { ScreenReader } from './ScreenReader';

export const screenReader: ScreenReader = {
  subscribe: (listener) => {
    // The event reports changes only, so the present state is asked for separately.
    void AccessibilityInfo.isScreenReaderEnabled().then(listener);
    const subscription = AccessibilityInfo.addEventListener('screenReaderChanged', listener);
    return () => subscription.remove();
  },
};
