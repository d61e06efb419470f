import { type ReactNode, useMemo, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useIsClinicArriving } from '#/library/data/liveQueries';
import { useInitialFocus } from '../layers/initialFocus';
import { LegendList } from '../lists/LegendList';
import { NothingMatches } from '../lists/NothingMatches';
import { SearchField } from '../SearchField';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import { rowKeys } from './rowKeys';

const MOST_ROWS = 8;

type Props<Item> = {
  /** The accessible name of the group. */
  label: string;
  items: readonly Item[];
  keyOf: (item: Item) => string;
  /** Renders a checkbox, or a separator. */
  renderItem: (item: Item) => ReactNode;
  columns?: number;
  /** Whether an item takes a whole line. */
  isWide?: (item: Item) => boolean;
  search: { text: string; onChange: (text: string) => void; label: string };
  /** Shown beside the search field. */
  searchAccessory?: ReactNode;
  isLoading: boolean;
  /** The items could not be read. */
  hasFailed?: boolean;
  /** Set it if a search has no matches, though `items` has other entries. */
  isNothingFound?: boolean;
  onEndReached?: () => void;
  /** Shown if there is nothing to choose from although nothing is typed. */
  emptyTitle: string;
  emptySubtitle?: string;
  testID?: string;
};

/** Groups the items into rows, since the list's own columns would begin on the left. */
const inRows = <Item,>(items: readonly Item[], columns: number, isWide: (item: Item) => boolean) => {
  const rows: [Item, ...Item[]][] = [];
  for (const item of items) {
    const row = rows.at(-1);
    if (!row || row.length === columns || isWide(item) || isWide(row[0])) rows.push([item]);
    else row.push(item);
  }
  return rows;
};

const isNever = () => false;

/** A virtualised list of checkboxes with a search field. */
export function FilterChoices<Item>({
  label,
  items,
  keyOf,
  renderItem,
  columns = 1,
  isWide = isNever,
  search,
  searchAccessory,
  isLoading,
  hasFailed = false,
  isNothingFound = items.length === 0 && !isLoading,
  onEndReached,
  emptyTitle,
  emptySubtitle,
  testID,
}: Props<Item>) {
  const { height } = useWindowDimensions();
  const isTouch = useIsTouch();
  const rowHeight = isTouch ? 44 : 36;
  const initialFocus = useInitialFocus();
  const rows = useMemo(() => inRows(items, columns, isWide), [items, columns, isWide]);
  // The height never shrinks, so that the search field doesn't move while somebody types.
  const shownRows = Math.min(rows.length, MOST_ROWS);
  const [mostRows, setMostRows] = useState(shownRows);
  if (shownRows > mostRows) setMostRows(shownRows);
  const isArriving = useIsClinicArriving();
  /** Whether there may be items that aren't shown: those that don't match, or have not arrived yet. */
  const mayMatch = isArriving || search.text !== '';
  const nothing = isNothingFound && (
    <View role="status" className="gap-1 px-4 py-2">
      <Text className="text-sm text-typography-700">
        {hasFailed ? 'تعذّر عرض القائمة' : mayMatch ? <NothingMatches /> : emptyTitle}
      </Text>
      {!hasFailed && !mayMatch && emptySubtitle && <Text className="text-typography-500 text-xs">{emptySubtitle}</Text>}
    </View>
  );
  return (
    <View className="min-h-0 shrink gap-2 pb-2" {...rowKeys}>
      <View className="flex-row items-center gap-1 px-4">
        <SearchField
          // Not focused on touch screens, whose keyboard would cover the choices.
          ref={isTouch ? undefined : initialFocus}
          value={search.text}
          onChangeText={search.onChange}
          label={search.label}
          testID={testID && `${testID}-search`}
        />
        {searchAccessory}
      </View>
      <View
        role="group"
        aria-label={label}
        className="min-h-0 shrink"
        style={{ height: Math.min(Math.max(mostRows, 2) * rowHeight, height / 2) }}
      >
        {items.length === 0 ? (
          nothing
        ) : (
          <LegendList
            data={rows}
            extraData={renderItem}
            keyExtractor={([first]) => keyOf(first)}
            renderItem={({ item: row }) => (
              <View className="flex-row">
                {row.map((item) => (
                  <View key={keyOf(item)} style={{ width: isWide(item) ? '100%' : `${100 / columns}%` }}>
                    {renderItem(item)}
                  </View>
                ))}
              </View>
            )}
            estimatedItemSize={rowHeight}
            ListFooterComponent={nothing || null}
            onEndReached={onEndReached}
            keyboardShouldPersistTaps="handled"
          />
        )}
      </View>
    </View>
  );
}
