import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Does nothing on phones, whose screen readers move to a new panel by themselves. */
export const usePanelFocus = (_panel: RefObject<View | null>, _isOpen: boolean) => {};
