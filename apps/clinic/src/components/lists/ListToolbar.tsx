import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { SearchField } from '../SearchField';
import { useIsAtLeast } from '../viewport';

type Props = {
  search: ComponentProps<typeof SearchField>;
  /** What narrows the list. */
  pills: ReactNode;
  /** What else there is to press, such as how the rows are shown. */
  options?: ReactNode;
  /** In wide windows it stands in the page's header. */
  exportButton?: ReactNode;
  count?: ReactNode;
  sortMenu?: ReactNode;
  /** Of the row with the search. */
  className?: string;
};

/**
 * The controls above a list: one row in wide windows, which ends in how many rows there are and their order. Else the
 * search has the row's end for the export, and count and order stand right above the rows.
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
