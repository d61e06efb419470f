import { type Href, useRouter } from 'expo-router';
import {
  type ComponentType,
  memo,
  type ReactNode,
  type RefObject,
  Suspense,
  useCallback,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { ThemedSuspenseAndErrorBoundary } from '../boundaries/ThemedSuspenseAndErrorBoundary';
import { useIsMiniAppHosted } from '../miniApps/miniAppHeader';
import { Moving } from '../moving/Moving';
import { glideTo, useMovingNumber } from '../moving/movingNumber';
import { useMeasured } from '../useMeasured';
import { collapseShifts } from './collapse';
import { type CollapsingHeader, HeaderCollapseProvider, useCollapsingHeader } from './headerCollapse';
import { TabPages } from './TabPages';
import { TabSwipeLockContext } from './TabSwipeLockArea';
import { TabsBar } from './TabsBar';
import { TabInFrontProvider } from './tabInFront';
import { useListDrive } from './useListDrive';
import { useShownTab } from './useShownTab';

export type TabDescriptor = {
  key: string;
  label: string;
  /** Renders a number after the label. It queries that itself, so that the page doesn't render for it. */
  Count?: ComponentType;
  /** The tab's address; without one the tab is a button. */
  getHref?: (entityId: string) => Href;
  /** Loaded when it is first shown: a `lazyPart`. */
  Component: ComponentType;
  /** Shown under the tabs while this one is open; it doesn't scroll. */
  PinnedHeader?: ComponentType;
  /** Scrolls with the tab's content. */
  CollapsibleHeader?: ComponentType;
};

type Props = {
  /** The tabs that the member may see, in order. */
  tabs: readonly TabDescriptor[];
  entityId: string;
  defaultTabKey?: string;
  testIdPrefix?: string;
  /** The classes of the row of tabs. */
  className?: string;
  /** Called with the key of the chosen tab. */
  onTabChange?: (tabKey: string) => void;
  renderPinnedHeader?: (tabKey: string) => ReactNode;
  /** The page's details, which scroll away with the content of any tab. */
  renderCollapsibleHeader?: (tabKey: string) => ReactNode;
  /** The details are below the tabs, not above them. */
  isBelowTabBar?: boolean;
  /** For pages that react to how far their details are scrolled away. */
  collapse?: CollapsingHeader;
};

/**
 * The tabs of one record's page, below its bar. Each has an address, which decides what is shown; in a panel, where the
 * address belongs to another page, they are buttons.
 *
 *     const collapse = useCollapsingHeader();
 *     <ScreenHeader title={name} headerRight={() => <CollapsedActions {...collapse}>…</CollapsedActions>} />
 *     <SwipeableTabContent tabs={tabs} entityId={id} collapse={collapse} renderCollapsibleHeader={() => <Details />} />
 */
export function SwipeableTabContent({
  tabs,
  entityId,
  defaultTabKey = '',
  testIdPrefix,
  className,
  onTabChange,
  renderPinnedHeader,
  renderCollapsibleHeader,
  isBelowTabBar = false,
  collapse: followed,
}: Props) {
  const router = useRouter();
  const own = useCollapsingHeader();
  const collapse = followed ?? own;
  const { headerOffset, collapsibleHeight } = collapse;
  const [isLocked, setLocked] = useState(false);
  const isInPanel = useIsMiniAppHosted();
  const links = useMemo(
    () => tabs.map(({ getHref, ...tab }) => ({ ...tab, href: isInPanel ? undefined : getHref?.(entityId) })),
    [tabs, entityId, isInPanel],
  );
  const [index, choose] = useShownTab(links, defaultTabKey);
  const shown = links[index];
  const activeKey = shown?.key ?? defaultTabKey;

  const position = useMovingNumber(index);
  useLayoutEffect(() => glideTo(position, index), [position, index]);

  const turnTo = (key: string) => {
    const href = links.find((tab) => tab.key === key)?.href;
    if (href) router.replace(href);
    else choose(key);
    onTabChange?.(key);
  };

  const page = useRef<View>(null);
  const details = useMeasured('height');
  const bar = useMeasured('height');
  const ownHeader = useMeasured('height');
  const { height: barHeight } = bar;
  const { height: detailsHeight = 0 } = details;
  const collapsible = detailsHeight + (ownHeader.height ?? 0);
  useLayoutEffect(() => collapsibleHeight.set(detailsHeight), [collapsibleHeight, detailsHeight]);
  const moveBlock = useCallback(
    (offset: number) => {
      'worklet';
      return { y: -collapseShifts(offset, detailsHeight, isBelowTabBar).block };
    },
    [detailsHeight, isBelowTabBar],
  );
  const moveDetails = useCallback(
    (offset: number) => {
      'worklet';
      return { y: -collapseShifts(offset, detailsHeight, isBelowTabBar).details };
    },
    [detailsHeight, isBelowTabBar],
  );
  const moveOwnHeader = useCallback(
    (offset: number) => {
      'worklet';
      return { y: -collapseShifts(offset, detailsHeight, isBelowTabBar).ownHeader };
    },
    [detailsHeight, isBelowTabBar],
  );

  const { PinnedHeader, CollapsibleHeader } = shown ?? {};
  const detailsBox = (
    <Moving by={headerOffset} motion={moveDetails} pointerEvents="box-none">
      <View {...details.measured} className="bg-background-0">
        {renderCollapsibleHeader?.(activeKey)}
      </View>
    </Moving>
  );
  return (
    <View ref={page} className="flex-1 overflow-hidden">
      <Moving
        by={headerOffset}
        motion={moveBlock}
        pointerEvents="box-none"
        className="absolute inset-x-0 top-0 z-[1] touch-pan-x"
      >
        {!isBelowTabBar && detailsBox}
        <View
          {...bar.measured}
          className={mergeClasses('bg-background-0', (isBelowTabBar || CollapsibleHeader) && 'z-[1]')}
        >
          <TabsBar
            tabs={links}
            activeKey={activeKey}
            position={position}
            onTabPress={links.some(({ href }) => href) ? undefined : turnTo}
            testIdPrefix={testIdPrefix}
            className={className}
          />
          <Suspense fallback={null}>
            {renderPinnedHeader ? renderPinnedHeader(activeKey) : PinnedHeader && <PinnedHeader />}
          </Suspense>
        </View>
        {isBelowTabBar && detailsBox}
        <Moving key={activeKey} by={headerOffset} motion={moveOwnHeader} pointerEvents="box-none">
          <View {...ownHeader.measured} className="bg-background-0">
            <Suspense fallback={null}>{CollapsibleHeader && <CollapsibleHeader />}</Suspense>
          </View>
        </Moving>
      </Moving>
      {/* Rendered once the header's height is known, so that nothing has to move afterwards. */}
      {barHeight !== undefined && (
        <TabSwipeLockContext.Provider value={setLocked}>
          <TabPages
            keys={links.map(({ key }) => key)}
            index={index}
            onTurn={(place) => links[place] && turnTo(links[place].key)}
            isLocked={isLocked}
            position={position}
          >
            {(place) =>
              links[place] && (
                <TabPage
                  tab={links[place]}
                  isShown={place === index}
                  headerInset={barHeight + collapsible}
                  collapsible={collapsible}
                  collapse={collapse}
                  page={page}
                />
              )
            }
          </TabPages>
        </TabSwipeLockContext.Provider>
      )}
    </View>
  );
}

type PageProps = {
  tab: Pick<TabDescriptor, 'Component'>;
  isShown: boolean;
  headerInset: number;
  collapsible: number;
  collapse: CollapsingHeader;
  page: RefObject<View | null>;
};

/** Memoized, since each change of the address renders the tabs. */
const TabPage = memo(({ tab: { Component }, isShown, headerInset, collapsible, collapse, page }: PageProps) => {
  const listProps = useListDrive(isShown, collapse, page);
  const { headerOffset } = collapse;
  const header = useMemo(
    () => ({ headerInset, collapsible, headerOffset, listProps }),
    [headerInset, collapsible, headerOffset, listProps],
  );
  return (
    <HeaderCollapseProvider value={header}>
      <ThemedSuspenseAndErrorBoundary
        renderError={({ defaultRender }) => (
          <View className="flex-1" style={{ paddingTop: headerInset }}>
            {defaultRender()}
          </View>
        )}
      >
        <TabInFrontProvider value={isShown}>
          <Component />
        </TabInFrontProvider>
      </ThemedSuspenseAndErrorBoundary>
    </HeaderCollapseProvider>
  );
});
