import { type LegendListProps, LegendList as List } from '@legendapp/list/react-native';
import { type ReactNode, useMemo, useRef } from 'react';
import { useFocusOnNext } from './useFocusOnNext';

type Props = LegendListProps<unknown>;
type DrawRow = (row: { index: number }) => ReactNode;

/** The `aria-setsize` of a list that may get more rows. */
const UNKNOWN = -1;

type ItemProps = {
  index: number;
  count: number;
  /** False in a list with a header or footer: a `list` may contain only items. */
  isListed: boolean;
  children: ReactNode;
};

/** A row with its position in the list: screen readers would otherwise count only the rows that are rendered. */
function Item({ index, count, isListed, children }: ItemProps) {
  const row = useRef<HTMLDivElement>(null);
  useFocusOnNext(row);
  const place = isListed && { role: 'listitem', 'aria-posinset': index + 1, 'aria-setsize': count };
  return (
    <div ref={row} data-list-row="" {...place}>
      {children}
    </div>
  );
}

const asItems =
  (drawRow: DrawRow, count: number, isListed: boolean): DrawRow =>
  (row) => (
    <Item index={row.index} count={count} isListed={isListed}>
      {drawRow(row)}
    </Item>
  );

/** In browsers, the list passes unknown props on to its DOM element: React Native's are renamed here, or left out. */
export const LegendList = (({ testID, keyboardShouldPersistTaps, nestedScrollEnabled, role, ...props }: Props) => {
  const { data, renderItem, onEndReached } = props;
  // An empty state is no item.
  const isList = role === 'list' && Boolean(data?.length);
  // Also while header and footer are empty: once they come or go, other elements would take the focus from a row.
  const hasEnds = 'ListHeaderComponent' in props || 'ListFooterComponent' in props;
  const count = onEndReached ? UNKNOWN : (data?.length ?? 0);
  const drawRow = useMemo(
    () => (isList || hasEnds ? asItems(renderItem as DrawRow, count, isList) : renderItem),
    [isList, hasEnds, renderItem, count],
  );
  return (
    <List
      recycleItems={false}
      {...(props as Props)}
      renderItem={drawRow as never}
      {...{ 'data-testid': testID, 'data-list': '', role: role === 'list' && !isList ? undefined : role }}
    />
  );
}) as typeof List;
