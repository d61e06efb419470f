import type { LegendListProps, LegendListRef } from '@legendapp/list/react-native';
import {
  type ReactNode,
  type Ref,
  type RefObject,
  useCallback,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { View, type ViewStyle } from 'react-native';
import { FabPlaceholder } from '../floating/FabPlaceholder';
import { Moving } from '../moving/Moving';
import { useMovingNumber } from '../moving/movingNumber';
import { roomToCollapse } from '../tabs/collapse';
import { type HeaderCollapse, useHeaderCollapse } from '../tabs/headerCollapse';
import { useMeasured } from '../useMeasured';
import { LegendList } from './LegendList';
import { PinnedHeading, usePinnedHeading } from './PinnedHeading';
import { useHeldRows } from './useHeldRows';
import { useListPlace } from './useListPlace';

type RowsProps<Row> = Pick<
  LegendListProps<Row>,
  'estimatedItemSize' | 'getItemType' | 'ListHeaderComponent' | 'ListEmptyComponent' | 'onEndReached'
> & {
  rows: readonly Row[];
  keyOf: (row: Row, index: number) => string;
  /** `isPinned` is true for the copy of a heading above the list, of which only the controls may take presses. */
  renderItem: (row: { item: Row; index: number; isPinned?: boolean }) => ReactNode;
  /** Identifies the list, such as "patient-treatments:" and the patient's id, to restore its scroll position. */
  placeKey: string;
  /** Identifies filters and order: when they change, the list scrolls to its top. */
  listKey?: string;
  /** The row with which it begins, such as the present hour; -1 for its top. */
  findStart?: (rows: readonly Row[]) => number;
  /** Marks sticky headings, such as days: each stays visible until the next one takes its place. */
  isHeading?: (row: Row) => boolean;
  ref?: Ref<LegendListRef>;
  testID?: string;
};

type Props<Row> = RowsProps<Row> & {
  /** Stays visible between the tabs and the rows. */
  toolbar?: ReactNode;
};

/** The virtualised list of a tab: only the rows near the viewport are rendered. The page's header collapses with it. */
export function PageList<Row>({ toolbar, ...rows }: Props<Row>) {
  const still = useMovingNumber(0);
  const { headerInset = 0, collapsible = 0, headerOffset = still, listProps } = useHeaderCollapse() ?? {};
  const { height, measured } = useMeasured('height');
  const moveToolbar = useCallback(
    (offset: number) => {
      'worklet';
      return { y: headerInset - Math.min(Math.max(0, offset), collapsible) };
    },
    [headerInset, collapsible],
  );
  return (
    // `overflow-hidden` clips a pinned heading that is pushed away.
    <View className="flex-1 overflow-hidden">
      <Moving by={headerOffset} motion={moveToolbar} className="absolute inset-x-0 top-0 z-[1] touch-pan-x">
        <View {...measured} className="bg-background-0">
          {toolbar}
        </View>
      </Moving>
      {/* Rendered once the toolbar's height is known, so that no row has to move afterwards. */}
      {height !== undefined && (
        <Rows
          {...rows}
          inset={headerInset + height}
          collapsible={collapsible}
          headerOffset={headerOffset}
          listProps={listProps}
        />
      )}
    </View>
  );
}

type Place = Pick<HeaderCollapse, 'collapsible' | 'headerOffset'> & {
  inset: number;
  listProps: HeaderCollapse['listProps'] | undefined;
};

function Rows<Row>({
  rows: latestRows,
  keyOf,
  renderItem,
  placeKey,
  listKey: latestKey = '',
  findStart,
  isHeading,
  ref,
  inset,
  collapsible,
  headerOffset,
  listProps,
  ...props
}: RowsProps<Row> & Place) {
  const { rows, listKey, pressProps } = useHeldRows({ rows: latestRows, listKey: latestKey });
  // The header stays as far collapsed as it was in the former tab.
  const top = Math.min(headerOffset.get(), collapsible);
  const place = useListPlace({ placeKey, listKey, rows, keyOf, top, findStart });
  useImperativeHandle(ref, () => place.ref.current as LegendListRef, [place.ref]);
  const room = useRoomToCollapse(place.ref, collapsible);
  const [headerSize, setHeaderSize] = useState(0);
  const pinned = usePinnedHeading({ list: place.ref, rows, isHeading, before: collapsible + headerSize });
  const follow: LegendListProps['onScroll'] = ({ nativeEvent }) => {
    // Without tabs, nothing else updates `headerOffset`.
    if (!listProps) headerOffset.set(nativeEvent.contentOffset.y);
    pinned.update();
  };
  return (
    <>
      <LegendList
        {...pressProps}
        {...listProps}
        {...place}
        {...props}
        role={props.ListHeaderComponent ? undefined : 'list'}
        data={rows}
        keyExtractor={keyOf}
        renderItem={renderItem}
        extraData={renderItem}
        onScroll={isHeading && follow}
        onMetricsChange={(metrics) => setHeaderSize(metrics.headerSize)}
        contentContainerStyle={{ paddingTop: inset, paddingBottom: room }}
        // `scrollPaddingTop` keeps a row that gets the focus from lying under the toolbar.
        style={{ flex: 1, scrollPaddingTop: inset - collapsible + (pinned.heading?.height ?? 0) } as ViewStyle}
        keyboardShouldPersistTaps="handled"
        ListFooterComponent={FabPlaceholder}
      />
      {pinned.heading && (
        <PinnedHeading {...pinned.heading} top={inset - collapsible} headerOffset={headerOffset}>
          {renderItem({ item: pinned.heading.row, index: pinned.heading.index, isPinned: true })}
        </PinnedHeading>
      )}
    </>
  );
}

/** Extra room after the rows, without which a list that is only a little too long would collapse the header partly. */
const useRoomToCollapse = (list: RefObject<LegendListRef | null>, collapsible: number) => {
  const [room, setRoom] = useState(0);
  const added = useRef(room);
  added.current = room;
  useEffect(() => {
    const measure = () => {
      const { contentLength = 0, scrollLength = 0 } = list.current?.getState() ?? {};
      setRoom(roomToCollapse(contentLength - added.current, scrollLength, collapsible));
    };
    measure();
    const state = list.current?.getState();
    const stops = [state?.listen('totalSize', measure), state?.listen('footerSize', measure)];
    return () => {
      for (const stop of stops) stop?.();
    };
  }, [list, collapsible]);
  return room;
};
