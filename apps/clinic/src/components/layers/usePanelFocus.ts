import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Phones move their screen reader to a new panel themselves. */
export const usePanelFocus = (_panel: RefObject<View | null>, _isOpen: boolean) => {};
