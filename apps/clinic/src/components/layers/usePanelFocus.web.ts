import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { View } from 'react-native';
import { useFocusMoves } from './useFocusMoves';

/** The parts around the page, which the panel dims, too: the tab bar, and the notices above the pages. */
const findFrame = (panel: HTMLElement) => {
  const main = panel.closest('[role="main"]');
  const parts = [...(main?.parentElement?.children ?? []), ...(main?.children ?? [])];
  return parts.filter((part) => !part.contains(panel));
};

/** A focus trap: an open panel gets the focus, and the parts around the page are inert until it closes. */
export const usePanelFocus = (panel: RefObject<View | null>, isOpen: boolean) => {
  const moves = useFocusMoves({});
  const take = useEffectEvent((element: HTMLElement) => moves.take(element));
  const giveBack = useEffectEvent(() => moves.giveBack());
  useEffect(() => {
    if (!isOpen) return;
    const element = panel.current as unknown as HTMLElement;
    const frame = findFrame(element);
    take(element);
    for (const part of frame) part.toggleAttribute('inert', true);
    return () => {
      for (const part of frame) part.toggleAttribute('inert', false);
      giveBack();
    };
  }, [isOpen, panel]);
};
