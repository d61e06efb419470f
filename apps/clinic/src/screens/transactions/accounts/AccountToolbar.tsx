import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { SearchField } from '../../../components/SearchField';
import { TabSwipeLockArea } from '../../../components/tabs/TabSwipeLockArea';
import { useIsAtLeast } from '../../../components/viewport';

type Props = {
  search: ComponentProps<typeof SearchField>;
  /** What narrows the list. */
  pills: ReactNode;
  exportButton: ReactNode;
};

/** Stands above the list of an account's tab and scrolls with it. */
export function AccountToolbar({ search, pills, exportButton }: Props) {
  const isOneLine = useIsAtLeast('xl');
  const narrowing = <TabSwipeLockArea>{pills}</TabSwipeLockArea>;
  return (
    <>
      <View className="flex-row items-center gap-2 px-4 py-2">
        <SearchField className={isOneLine ? 'w-48 flex-none' : undefined} {...search} />
        {isOneLine && <View className="min-w-0 flex-1">{narrowing}</View>}
        {exportButton}
      </View>
      {!isOneLine && narrowing}
    </>
  );
}
