import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { SearchField } from '../SearchField';
import { useIsAtLeast } from '../viewport';

type Props = {
  search: ComponentProps<typeof SearchField>;
  /** The filters. */
  pills: ReactNode;
  /** Further controls, such as how the rows are shown. */
  options?: ReactNode;
  /** Undefined where the page's header has it. */
  exportButton?: ReactNode;
  count?: ReactNode;
  sortMenu?: ReactNode;
  /** The classes of the row with the search. */
  className?: string;
};

/**
 * The controls above a list. In wide windows they are one row. Otherwise search and export have a row of their own, and
 * the number and order of the rows are shown right above the list.
 */
export function ListToolbar({ search, pills, options, exportButton, count, sortMenu, className }: Props) {
  if (useIsAtLeast('xl')) {
    return (
      <View className={mergeClasses('flex-row items-center gap-2 ps-edge pe-2', className)}>
        <SearchField className="w-52 flex-none" {...search} />
        <View className="min-w-0 flex-1">{pills}</View>
        {options}
        {count}
        {sortMenu}
        {exportButton}
      </View>
    );
  }
  return (
    <>
      <View className={mergeClasses('flex-row items-center gap-1 ps-edge pe-2', className)}>
        <SearchField {...search} />
        {options}
        {exportButton}
      </View>
      {pills}
      {(count || sortMenu) && (
        <View className="min-h-9 flex-row items-center justify-between gap-1 ps-edge pe-1">
          {count || <View />}
          {sortMenu}
        </View>
      )}
    </>
  );
}
