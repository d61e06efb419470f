import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { SearchField } from '#/components/SearchField';
import { useIsAtLeast } from '#/components/viewport';
import { useInAccountHeader } from './accountHeader';

type Props = {
  search: ComponentProps<typeof SearchField>;
  /** What narrows the list. */
  pills: ReactNode;
  /** How the list is shown. */
  options?: ReactNode;
  /** Stands in the page's header where there is room. */
  exportButton: ReactNode;
  /** Says what the list is narrowed to. */
  filterWords: ReactNode;
};

/** Stands above the list of an account's tab and scrolls with it. */
export function AccountToolbar({ search, pills, options, exportButton, filterWords }: Props) {
  const isOneLine = useIsAtLeast('xl');
  const isExportElsewhere = useInAccountHeader(exportButton);
  return (
    <>
      <View className="flex-row items-center gap-2 px-edge py-2">
        <SearchField className={isOneLine ? 'w-48 flex-none' : undefined} {...search} />
        {isOneLine && <View className="min-w-0 flex-1">{pills}</View>}
        {options}
        {!isExportElsewhere && exportButton}
      </View>
      {!isOneLine && pills}
      {filterWords}
    </>
  );
}
