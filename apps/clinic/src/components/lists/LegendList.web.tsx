import { type LegendListProps, LegendList as List } from '@legendapp/list/react-native';
import { type ReactNode, useMemo, useRef } from 'react';
import { useFocusOnNext } from './useFocusOnNext';

type Props = LegendListProps<unknown>;
type DrawRow = (row: { index: number }) => ReactNode;

/** More rows may follow. */
const UNKNOWN = -1;

function Item({ index, count, children }: { index: number; count: number; children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null);
  useFocusOnNext(row);
  return <div {...{ ref: row, role: 'listitem', 'aria-posinset': index + 1, 'aria-setsize': count }}>{children}</div>;
}

/** Screen readers would else count the rows that are drawn, which are those near the window. */
const asListItems =
  (drawRow: DrawRow, count: number): DrawRow =>
  (row) => (
    <Item index={row.index} count={count}>
      {drawRow(row)}
    </Item>
  );

/** In browsers the list hands on to its element whatever it doesn't know: here in the words that an element knows. */
export const LegendList = (({ testID, keyboardShouldPersistTaps, nestedScrollEnabled, role, ...props }: Props) => {
  const { data, renderItem, onEndReached } = props;
  // What stands in place of the rows is no item.
  const isList = role === 'list' && Boolean(data?.length);
  const count = onEndReached ? UNKNOWN : (data?.length ?? 0);
  const drawRow = useMemo(
    () => (isList ? asListItems(renderItem as DrawRow, count) : renderItem),
    [isList, renderItem, count],
  );
  return (
    <List
      recycleItems={false}
      {...(props as Props)}
      renderItem={drawRow as never}
      {...{ 'data-testid': testID, role: role === 'list' && !isList ? undefined : role }}
    />
  );
}) as typeof List;
