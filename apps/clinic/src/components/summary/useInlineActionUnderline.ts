import type { TextStyle } from 'react-native';
import { useIsTouch } from '../viewport';

const DOTTED: TextStyle = { textDecorationLine: 'underline', textDecorationStyle: 'dotted' };

/** The words of an action within a text are underlined for a mouse only. */
export const useInlineActionUnderline = (enabled = true) => {
  const underline = !useIsTouch() && enabled;
  return { underline, style: underline ? DOTTED : undefined };
};
