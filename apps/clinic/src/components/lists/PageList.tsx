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
  /** `isPinned` for the copy of a heading that lies over the list: only its controls may take presses. */
  renderItem: (row: { item: Row; index: number; isPinned?: boolean }) => ReactNode;
  /** Names the list, such as "patient-treatments:" and the patient's id: it comes back where it was left. */
  placeKey: string;
  /** Names what narrows and sorts it: when that changes, it begins at its top. */
  listKey?: string;
  /** The row with which it begins, such as the present hour; -1 for its top. */
  findStart?: (rows: readonly Row[]) => number;
  /** Rows that head those after them, such as days: each stays in sight until the next takes its place. */
  isHeading?: (row: Row) => boolean;
  /** For scrolling it. */
  ref?: Ref<LegendListRef>;
  testID?: string;
};

type Props<Row> = RowsProps<Row> & {
  /** Stays above the rows, below the tabs. */
  toolbar?: ReactNode;
};

/** The virtualised list of a tab: only the rows near the window are rendered. The page's header moves with it. */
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
    // A pinned heading that is pushed away must not lie over what stands above the list.
    <View className="flex-1 overflow-hidden">
      <Moving by={headerOffset} motion={moveToolbar} className="absolute inset-x-0 top-0 z-[1] touch-pan-x">
        <View {...measured} className="bg-background-0">
          {toolbar}
        </View>
      </Moving>
      {/* Drawn once it is known how much room the toolbar takes: no row has to move afterwards. */}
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
  // What is scrolled away of the header stays so when another tab is chosen.
  const top = Math.min(headerOffset.get(), collapsible);
  const place = useListPlace({ placeKey, listKey, rows, keyOf, top, findStart });
  useImperativeHandle(ref, () => place.ref.current as LegendListRef, [place.ref]);
  const room = useRoomToCollapse(place.ref, collapsible);
  const [headerSize, setHeaderSize] = useState(0);
  const pinned = usePinnedHeading({ list: place.ref, rows, isHeading, before: collapsible + headerSize });
  const follow: LegendListProps['onScroll'] = ({ nativeEvent }) => {
    // Where there are no tabs, nobody else does.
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
        // A row that the keyboard reaches must not lie under what stays above the list.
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

/** A list that is a little longer than its window could else push only a part of the header away. */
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
