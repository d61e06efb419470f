import type { LegendListProps } from '@legendapp/list/react-native';
import { createContext, useContext, useMemo } from 'react';
import { type MovingNumber, useMovingNumber } from '../moving/movingNumber';

/** How far a page's details are scrolled away, and how high they are (0 until that is known). */
export type CollapsingHeader = { headerOffset: MovingNumber; collapsibleHeight: MovingNumber };

/** For a page whose bar shows more once its details are gone: `SwipeableTabContent` moves both numbers. */
export const useCollapsingHeader = (): CollapsingHeader => {
  const headerOffset = useMovingNumber(0);
  const collapsibleHeight = useMovingNumber(0);
  return useMemo(() => ({ headerOffset, collapsibleHeight }), [headerOffset, collapsibleHeight]);
};

/** What lets a list move the header, for its props. */
export type ListDrive = Pick<LegendListProps, 'refScrollView' | 'onReady' | 'onScrollEndDrag' | 'onMomentumScrollEnd'>;

export type HeaderCollapse = {
  /** What the content leaves free at its top. */
  headerInset: number;
  /** How much of that comes free when the content scrolls. */
  collapsible: number;
  headerOffset: MovingNumber;
  /** For the list that scrolls. `PageList` sees to all of this itself. */
  listProps: ListDrive;
};

const HeaderCollapseContext = createContext<HeaderCollapse | null>(null);
export const HeaderCollapseProvider = HeaderCollapseContext.Provider;
/** The header that lies over the content of a tab; null elsewhere. */
export const useHeaderCollapse = () => useContext(HeaderCollapseContext);
