import { LegendList } from '@legendapp/list/react-native';
import { type ReactNode, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { SearchField } from '../SearchField';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import { rowKeys } from './rowKeys';

const MOST_ROWS = 8;

type Props<Item> = {
  /** Spoken of the choices as a whole. */
  label: string;
  items: readonly Item[];
  keyOf: (item: Item) => string;
  /** Draws a checkbox, or what parts them. */
  renderItem: (item: Item) => ReactNode;
  columns?: number;
  /** Whether an item takes a line of its own. */
  isWide?: (item: Item) => boolean;
  search: { text: string; onChange: (text: string) => void; label: string };
  /** Stands beside the search. */
  searchAccessory?: ReactNode;
  isLoading: boolean;
  onEndReached?: () => void;
  /** What is said where there is nothing to choose from, whatever is typed. */
  emptyTitle: string;
  emptySubtitle?: string;
  testID?: string;
};

/** Any number of checkboxes under a search, of which only those in sight are drawn. */
export function FilterChoices<Item>({
  label,
  items,
  keyOf,
  renderItem,
  columns = 1,
  isWide,
  search,
  searchAccessory,
  isLoading,
  onEndReached,
  emptyTitle,
  emptySubtitle,
  testID,
}: Props<Item>) {
  const { height } = useWindowDimensions();
  const rowHeight = useIsTouch() ? 44 : 36;
  const rows = Math.min(Math.ceil(items.length / columns), MOST_ROWS);
  // The search must not move under what is typed.
  const [mostRows, setMostRows] = useState(rows);
  if (rows > mostRows) setMostRows(rows);
  const isEmpty = items.length === 0 && !isLoading;
  return (
    <View className="min-h-0 shrink gap-2 pb-2" {...rowKeys}>
      <View className="flex-row items-center gap-1 px-4">
        <SearchField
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
        style={{ height: Math.min(Math.max(mostRows, isEmpty ? 2 : 1) * rowHeight, height / 2) }}
      >
        {isEmpty ? (
          <View role="status" className="gap-1 px-4 py-2">
            <Text className="text-sm text-typography-700">{search.text ? 'لا نتائج مطابقة' : emptyTitle}</Text>
            {!search.text && emptySubtitle && <Text className="text-typography-500 text-xs">{emptySubtitle}</Text>}
          </View>
        ) : (
          <LegendList
            data={items as Item[]}
            extraData={renderItem}
            keyExtractor={keyOf}
            renderItem={({ item }) => renderItem(item)}
            estimatedItemSize={rowHeight}
            numColumns={columns}
            overrideItemLayout={(layout, item) => {
              if (isWide?.(item)) layout.span = columns;
            }}
            onEndReached={onEndReached}
            keyboardShouldPersistTaps="handled"
          />
        )}
      </View>
    </View>
  );
}
