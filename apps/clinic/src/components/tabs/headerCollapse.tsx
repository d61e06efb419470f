import type { LegendListProps } from '@legendapp/list/react-native';
import { createContext, useContext, useMemo } from 'react';
import { type MovingNumber, useMovingNumber } from '../moving/movingNumber';

/** How far a page's details are scrolled away, and how high they are (0 until that is known). */
export type CollapsingHeader = { headerOffset: MovingNumber; collapsibleHeight: MovingNumber };

/** For pages whose bar shows more once their details are scrolled away: `SwipeableTabContent` sets both numbers. */
export const useCollapsingHeader = (): CollapsingHeader => {
  const headerOffset = useMovingNumber(0);
  const collapsibleHeight = useMovingNumber(0);
  return useMemo(() => ({ headerOffset, collapsibleHeight }), [headerOffset, collapsibleHeight]);
};

/** The props by which a list moves the header. */
export type ListDrive = Pick<LegendListProps, 'refScrollView' | 'onReady' | 'onScrollEndDrag' | 'onMomentumScrollEnd'>;

export type HeaderCollapse = {
  /** The room that the content leaves for the header. */
  headerInset: number;
  /** How much of the header can be scrolled away. */
  collapsible: number;
  headerOffset: MovingNumber;
  /** Props for the tab's list; `PageList` applies all of this itself. */
  listProps: ListDrive;
};

const HeaderCollapseContext = createContext<HeaderCollapse | null>(null);
export const HeaderCollapseProvider = HeaderCollapseContext.Provider;
/** The collapsing header above a tab's content; null outside of tabs. */
export const useHeaderCollapse = () => useContext(HeaderCollapseContext);
