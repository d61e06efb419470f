import type { ReactNode } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { forgetSilentSheets } from '../systemSheets';

/** Everything that is dragged or swiped must stand inside; a modal needs one of its own. */
export const GestureRoot = ({ children }: { children: ReactNode }) => (
  <GestureHandlerRootView style={{ flex: 1 }} onTouchStart={forgetSilentSheets}>
    {children}
  </GestureHandlerRootView>
);
