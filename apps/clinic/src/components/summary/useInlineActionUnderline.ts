import type { TextStyle } from 'react-native';
import { useIsTouch } from '../viewport';

const DOTTED: TextStyle = { textDecorationLine: 'underline', textDecorationStyle: 'dotted' };

/** Underlines an action within a text, but not on touch screens. */
export const useInlineActionUnderline = (enabled = true) => {
  const underline = !useIsTouch() && enabled;
  return { underline, style: underline ? DOTTED : undefined };
};
