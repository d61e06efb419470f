import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { View } from 'react-native';
import { useFocusMoves } from './useFocusReturn';

/** Gives the focus to a panel for as long as it is open, and then back. */
export const usePanelFocus = (panel: RefObject<View | null>, isOpen: boolean) => {
  const moves = useFocusMoves({});
  const take = useEffectEvent(() => moves.take(panel.current as unknown as HTMLElement));
  const giveBack = useEffectEvent(() => moves.giveBack());
  useEffect(() => {
    if (!isOpen) return;
    take();
    return () => giveBack();
  }, [isOpen]);
};
