import type { LegendListRef } from '@legendapp/list/react-native';
import { useLayoutEffect, useRef, useState } from 'react';

/** The uppermost row that was in sight, and how far it was pushed out of it. */
type Place = { listKey: string; rowKey: string; offset: number };

/** For the life of the process. */
const places = new Map<string, Place | undefined>();

type Options<Row> = {
  /** Names the list on its screen, whatever it shows. */
  placeKey: string;
  /** Names what it shows: another list begins at its top. */
  listKey: string;
  rows: readonly Row[];
  keyOf: (row: Row, index: number) => string;
};

/**
 * Brings a list back where it was left, also when its page is gone meanwhile.
 *
 *     <LegendList {...useListPlace({ placeKey: 'patients', listKey, rows, keyOf })} data={rows} />
 */
export const useListPlace = <Row>({ placeKey, listKey, rows, keyOf }: Options<Row>) => {
  const ref = useRef<LegendListRef>(null);
  const [start] = useState(() => {
    const left = places.get(placeKey);
    const index = left?.listKey === listKey ? rows.findIndex((row, place) => keyOf(row, place) === left.rowKey) : -1;
    return left && index > 0 ? { listKey, index: { index, viewOffset: -left.offset } } : undefined;
  });
  const shownKey = useRef(listKey);
  shownKey.current = listKey;
  useLayoutEffect(
    () => () => {
      // The list itself goes after this.
      const first = ref.current?.anchorVisibleContent({ hold: false });
      places.set(placeKey, first && { listKey: shownKey.current, rowKey: first.key, offset: first.offset });
    },
    [placeKey],
  );
  return { ref, dataKey: listKey, initialScrollIndex: start?.listKey === listKey ? start.index : undefined };
};
