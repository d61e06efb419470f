/*
 * Starts with false, asks once for the current setting, and then follows the change events until
 * the component unmounts.
 */
import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Whether the phone reads its screen aloud. */
export const useIsScreenHeard = () => {
  const [isHeard, setIsHeard] = useState(false);
  useEffect(() => {
    void AccessibilityInfo.isScreenReaderEnabled().then(setIsHeard);
    const changes = AccessibilityInfo.addEventListener('screenReaderChanged', setIsHeard);
    return () => changes.remove();
  }, []);
  return isHeard;
};
