import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useFabOffset } from '#/components/floating/useFab';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { countFiles } from '#/utils/countFiles';

type Props = {
  totalCount: number;
  selectedCount: number;
  leading?: ReactNode;
  /** Whether the documents' tab is the one that is shown. */
  isActiveTab?: boolean;
};

/** Says below the documents how many there are, or are selected. The floating buttons stand above it. */
export function ExplorerBottomBar({ totalCount, selectedCount, leading, isActiveTab = true }: Props) {
  const { format } = useLocale().numberFormatter;
  const [height, setHeight] = useState(0);
  useFabOffset(isActiveTab ? height : null);
  return (
    <View
      onLayout={({ nativeEvent }) => setHeight(Math.round(nativeEvent.layout.height))}
      className="min-h-9 flex-row items-center gap-3 border-outline-200 border-t bg-background-0 px-edge py-1.5"
    >
      {leading}
      <Text role="status" numberOfLines={1} className="shrink text-typography-600 text-xs" testID="documents-count">
        {selectedCount > 0 ? `${format(selectedCount)} من ${format(totalCount)} محدد` : countFiles(totalCount, format)}
      </Text>
    </View>
  );
}
