import type { ReactElement, ReactNode } from 'react';
import { FabPlaceholder } from '../floating/FabPlaceholder';
import { LegendList } from './LegendList';
import { useHeldRows } from './useHeldRows';
import { useListPlace } from './useListPlace';
import { usePullsToRefresh } from './usePullsToRefresh';

type Props<Row> = {
  /** Names the list, and what it shows: it comes back where it was left. */
  placeKey: string;
  listKey: string;
  rows: readonly Row[];
  keyOf: (row: Row) => string;
  /** Whenever it is another function, all rows are drawn again. */
  renderItem: (row: { item: Row; index: number }) => ReactNode;
  onEndReached?: () => void;
  /** How near the end that is, in lengths of the window. */
  onEndReachedThreshold?: number;
  /** For lists that don't follow what they show: pulled down, they ask for it again. */
  onRefresh?: () => void;
  isRefreshing?: boolean;
  /** Scrolls away with the rows. */
  header?: ReactElement;
  /** Ends the list, above the room for floating buttons. */
  footer?: ReactNode;
  testID?: string;
};

/** A virtualised list, for the one that a screen is made for: only the rows near the window are rendered. */
export const LongList = <Row,>({
  placeKey,
  keyOf,
  renderItem,
  onEndReached,
  onEndReachedThreshold = 2,
  onRefresh,
  isRefreshing = false,
  header,
  footer,
  testID,
  ...shown
}: Props<Row>) => {
  const { rows, listKey, pressProps } = useHeldRows({ rows: shown.rows, listKey: shown.listKey });
  const isPulled = usePullsToRefresh();
  const place = useListPlace({ placeKey, listKey, rows, keyOf });
  return (
    <LegendList
      {...place}
      {...pressProps}
      data={rows}
      keyExtractor={keyOf}
      renderItem={renderItem}
      extraData={renderItem}
      estimatedItemSize={56}
      onEndReached={onEndReached}
      onEndReachedThreshold={onEndReachedThreshold}
      onRefresh={isPulled ? onRefresh : undefined}
      refreshing={isRefreshing}
      // What stands around the rows may be anything.
      role={header || footer ? undefined : 'list'}
      testID={testID}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={header}
      ListFooterComponent={
        <>
          {footer}
          <FabPlaceholder />
        </>
      }
    />
  );
};
