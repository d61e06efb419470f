import type { ReactNode } from 'react';
import { mergeClasses } from '#/utils/mergeClasses';
import { Moving } from '../moving/Moving';
import { useIsPast } from '../moving/useIsPast';
import { collapsedActionsLook, isCollapsed } from './collapse';
import type { CollapsingHeader } from './headerCollapse';

/** Actions in a page's bar that appear while the page's details, which have the same ones, are scrolled away. */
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
      // While they are still fading in, they take no room from the title.
      className={mergeClasses('flex-row items-center gap-2', !isReachable && 'absolute end-0')}
    >
      {children}
    </Moving>
  );
}
