/*
 * Finds the active tab's place among the tabs and, whenever it changes, glides the line of
 * `TabsBar` there. No `onTabPress` is passed, so the bar renders links.
 */
import { type ComponentProps, useLayoutEffect } from 'react';
import { glideTo, useMovingNumber } from '../moving/movingNumber';
import { TabsBar } from './TabsBar';

type Props = Pick<ComponentProps<typeof TabsBar>, 'tabs' | 'activeKey' | 'testIdPrefix'>;

/** Tabs that are links to separate pages. */
export function LinkTabs(props: Props) {
  const shown = props.tabs.findIndex(({ key }) => key === props.activeKey);
  const position = useMovingNumber(shown);
  useLayoutEffect(() => glideTo(position, shown), [position, shown]);
  return <TabsBar {...props} position={position} />;
}
