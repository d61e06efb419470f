import { LegendList } from '@legendapp/list/react-native';
import type { ReactNode } from 'react';
import { FabPlaceholder } from '../floating/FabPlaceholder';
import { useListPlace } from './useListPlace';

type Props<Row> = {
  /** Names the list, and what it shows: it comes back where it was left. */
  placeKey: string;
  listKey: string;
  rows: readonly Row[];
  keyOf: (row: Row) => string;
  /** Whenever it is another function, all rows are drawn again. */
  renderItem: (row: { item: Row; index: number }) => ReactNode;
  onEndReached: () => void;
};

/** A virtualised list, for the one that a screen is made for: only the rows near the window are rendered. */
export const LongList = <Row,>({ placeKey, listKey, rows, keyOf, renderItem, onEndReached }: Props<Row>) => (
  <LegendList
    {...useListPlace({ placeKey, listKey, rows, keyOf })}
    data={rows}
    keyExtractor={keyOf}
    renderItem={renderItem}
    extraData={renderItem}
    estimatedItemSize={56}
    onEndReached={onEndReached}
    onEndReachedThreshold={2}
    keyboardShouldPersistTaps="handled"
    ListFooterComponent={FabPlaceholder}
  />
);
