import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Tells people who don't see the screen that another step has come. */
export function StepHeadingFocus({ title }: { title?: string }) {
  useEffect(() => {
    if (title) AccessibilityInfo.announceForAccessibility(title);
  }, [title]);
  return null;
}
