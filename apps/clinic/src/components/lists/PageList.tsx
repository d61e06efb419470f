import { LegendList, type LegendListProps } from '@legendapp/list/react-native';
import { type ReactNode, useCallback } from 'react';
import { View } from 'react-native';
import { FabPlaceholder } from '../floating/FabPlaceholder';
import { Moving } from '../moving/Moving';
import { useMovingNumber } from '../moving/movingNumber';
import { useHeaderCollapse } from '../tabs/headerCollapse';
import { useMeasuredHeight } from '../useMeasuredHeight';
import { useListPlace } from './useListPlace';

type Props<Row> = Pick<
  LegendListProps<Row>,
  'estimatedItemSize' | 'ListHeaderComponent' | 'ListEmptyComponent' | 'onEndReached'
> & {
  rows: readonly Row[];
  keyOf: (row: Row, index: number) => string;
  renderItem: (row: { item: Row; index: number }) => ReactNode;
  /** Stays above the rows, below the tabs. */
  toolbar?: ReactNode;
  /** Names the list, such as "patient-treatments:" and the patient's id: it comes back where it was left. */
  placeKey: string;
  /** Names what narrows and sorts it: when that changes, it begins at its top. */
  listKey?: string;
  testID?: string;
};

/** The long list of a tab: only what is near the window is drawn. The page's header moves with it. */
export function PageList<Row>({ rows, keyOf, renderItem, toolbar, placeKey, listKey = '', ...props }: Props<Row>) {
  const header = useHeaderCollapse();
  const still = useMovingNumber(0);
  const { height: toolbarHeight, measured } = useMeasuredHeight();
  const place = useListPlace({ placeKey, listKey, rows, keyOf });
  const { headerInset = 0, collapsible = 0, headerOffset = still } = header ?? {};
  const moveToolbar = useCallback(
    (offset: number) => {
      'worklet';
      return { y: headerInset - Math.min(Math.max(0, offset), collapsible) };
    },
    [headerInset, collapsible],
  );
  return (
    <View className="flex-1">
      <Moving by={headerOffset} motion={moveToolbar} className="absolute inset-x-0 top-0 z-[1]">
        <View {...measured} className="bg-background-0">
          {toolbar}
        </View>
      </Moving>
      {toolbarHeight !== undefined && (
        <LegendList
          {...header?.listProps}
          {...place}
          {...props}
          data={rows}
          keyExtractor={keyOf}
          renderItem={renderItem}
          extraData={renderItem}
          contentContainerStyle={{ paddingTop: headerInset + toolbarHeight }}
          keyboardShouldPersistTaps="handled"
          ListFooterComponent={FabPlaceholder}
        />
      )}
    </View>
  );
}
