import type { ReactElement, ReactNode } from 'react';
import { FabPlaceholder } from '../floating/FabPlaceholder';
import { LegendList } from './LegendList';
import { useHeldRows } from './useHeldRows';
import { useListPlace } from './useListPlace';
import { usePullsToRefresh } from './usePullsToRefresh';

type Props<Row> = {
  /** Identifies the list: when it is mounted again, it has its scroll position back. */
  placeKey: string;
  listKey: string;
  rows: readonly Row[];
  keyOf: (row: Row) => string;
  /** Keep it a stable function: another one renders all rows again. */
  renderItem: (row: { item: Row; index: number }) => ReactNode;
  onEndReached?: () => void;
  /** The distance from the end at which `onEndReached` is called, in heights of the list. */
  onEndReachedThreshold?: number;
  /** Pull to refresh, for lists that aren't updated live. */
  onRefresh?: () => void;
  isRefreshing?: boolean;
  /** Scrolls with the rows. */
  header?: ReactElement;
  /** Shown after the last row. */
  footer?: ReactNode;
  testID?: string;
};

/** From the start: a list that grew with its rows would draw the first ones in several steps. */
const FILLING = { flexGrow: 1 };

/** A virtualised list for the main content of a screen: only the rows near the viewport are rendered. */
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
      // The role "list" allows only items, and header and footer are none.
      role={header || footer ? undefined : 'list'}
      testID={testID}
      style={FILLING}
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
