import type { LegendListRef } from '@legendapp/list/react-native';
import { useLayoutEffect, useRef, useState } from 'react';

/** The uppermost visible row, how far it was scrolled out of sight, and the offset of the whole list. */
type ScrollPosition = { listKey: string; rowKey: string; offset: number; scrolled: number };

/** The positions of unmounted lists, for the life of the process. */
const places = new Map<string, ScrollPosition | undefined>();

type Options<Row> = {
  /** Identifies the list, whatever its filters are. */
  placeKey: string;
  /** Identifies filters and order: when they change, the list begins at its top. */
  listKey: string;
  rows: readonly Row[];
  keyOf: (row: Row, index: number) => string;
  /** The least scroll offset with which the list begins. */
  top?: number;
  /** The row with which the list begins, instead of the last position; -1 for its top. */
  findStart?: (rows: readonly Row[]) => number;
};

/**
 * Keeps a list's scroll position when rows are added above, and restores it after the page was unmounted.
 *
 *     <LegendList {...useListPlace({ placeKey: 'patients', listKey, rows, keyOf })} data={rows} />
 */
export const useListPlace = <Row>({ placeKey, listKey, rows, keyOf, top = 0, findStart }: Options<Row>) => {
  const ref = useRef<LegendListRef>(null);
  const [start] = useState(() => {
    const startIndex = findStart?.(rows) ?? -1;
    if (startIndex > 0) return { listKey, initialScrollIndex: { index: startIndex, viewOffset: top } };
    const place = places.get(placeKey);
    const left = place?.listKey === listKey ? place : undefined;
    const index = left ? rows.findIndex((row, at) => keyOf(row, at) === left.rowKey) : -1;
    if (left && index > 0) return { listKey, initialScrollIndex: { index, viewOffset: -left.offset } };
    return { listKey, initialScrollOffset: Math.max(top, index === 0 && left ? left.scrolled : 0) || undefined };
  });
  const shownKey = useRef(listKey);
  shownKey.current = listKey;
  useLayoutEffect(
    () => () => {
      // At this time, the list itself is still mounted.
      const { current: list } = ref;
      const first = list?.anchorVisibleContent({ hold: false });
      places.set(
        placeKey,
        first && {
          listKey: shownKey.current,
          rowKey: first.key,
          offset: first.offset,
          scrolled: list?.getState().scroll ?? 0,
        },
      );
    },
    [placeKey],
  );
  const begun = useRef(listKey);
  useLayoutEffect(() => {
    if (begun.current === listKey) return;
    begun.current = listKey;
    // The list itself would keep the former scroll offset.
    const index = findStart?.(rows) ?? -1;
    if (index > 0) void ref.current?.scrollToIndex({ index, animated: false });
    else ref.current?.scrollToOffset({ offset: top, animated: false });
  }, [listKey, top, rows, findStart]);

  const order = useRef<{ listKey: string; now: readonly Row[]; before: readonly Row[] }>({
    listKey,
    now: rows,
    before: [],
  });
  if (order.current.now !== rows) {
    order.current = { listKey, now: rows, before: order.current.listKey === listKey ? order.current.now : [] };
  }
  const shouldRestorePosition = (row: Row, index: number, now: readonly Row[]) =>
    // At the top of the list, new rows should be visible at once.
    (ref.current?.getState().scroll ?? 0) > top && hasStayed(keyOf, row, index, { now, before: order.current.before });

  const { listKey: startKey, ...startProps } = start;
  return {
    ref,
    dataKey: listKey,
    maintainVisibleContentPosition: { data: true, shouldRestorePosition },
    ...(startKey === listKey ? startProps : undefined),
  };
};

/** Whether a row still has a former neighbour. One that has moved alone was changed: the list must not follow it. */
const hasStayed = <Row>(
  keyOf: Options<Row>['keyOf'],
  row: Row,
  index: number,
  { now, before }: { now: readonly Row[]; before: readonly Row[] },
) => {
  const key = keyOf(row, index);
  const formerIndex = before.findIndex((other, at) => keyOf(other, at) === key);
  const keyAt = (rows: readonly Row[], at: number) => {
    const neighbour = rows[at];
    return neighbour && keyOf(neighbour, at);
  };
  return (
    formerIndex >= 0 &&
    [-1, 1].some((step) => {
      const neighbour = keyAt(now, index + step);
      return neighbour !== undefined && neighbour === keyAt(before, formerIndex + step);
    })
  );
};
