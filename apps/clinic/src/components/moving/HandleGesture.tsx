import type { ReactNode } from 'react';
import Sortable from 'react-native-sortables';

/** What a row is dragged by, once a finger rests on it: a short tap presses what is in it. */
export const HandleGesture = ({ children }: { children: ReactNode }) => (
  <Sortable.Handle style={{ alignSelf: 'stretch' }}>{children}</Sortable.Handle>
);
