import type { ReactNode } from 'react';
import Sortable from 'react-native-sortables';

/** The part by which a row is dragged after a long press; a short tap presses the button within. */
export const HandleGesture = ({ children }: { children: ReactNode }) => (
  <Sortable.Handle style={{ alignSelf: 'stretch' }}>{children}</Sortable.Handle>
);
