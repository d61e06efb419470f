import type { ReactNode } from 'react';
import { mergeClasses } from '#/utils/mergeClasses';
import { Moving } from '../moving/Moving';
import { useIsPast } from '../moving/useIsPast';
import { collapsedActionsLook, isCollapsed } from './collapse';
import type { CollapsingHeader } from './headerCollapse';

/** The row of a page's bar that takes the place of the actions among its details while these are scrolled away. */
export function CollapsedActions({
  headerOffset,
  collapsibleHeight,
  children,
}: CollapsingHeader & { children: ReactNode }) {
  const isReachable = useIsPast(isCollapsed, headerOffset, collapsibleHeight);
  return (
    <Moving
      by={headerOffset}
      and={collapsibleHeight}
      motion={collapsedActionsLook}
      pointerEvents={isReachable ? 'box-none' : 'none'}
      // While they only begin to show, the title keeps its room.
      className={mergeClasses('flex-row items-center gap-2', !isReachable && 'absolute end-0')}
    >
      {children}
    </Moving>
  );
}
