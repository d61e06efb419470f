import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useHasRoomForColumns } from '#/components/viewport';
import { AccountTableLine } from './AccountTableLine';

/**
 * The names of an account's columns, as in ['المعالجة والمريض', 'تاريخ البدء', 'الحالة', …].
 * Phones and small tablets have no columns.
 */
export function AccountTableHead({ columns }: { columns: readonly string[] }) {
  const hasColumns = useHasRoomForColumns();
  if (!hasColumns) return null;
  return (
    <View className="h-9 flex-row items-center gap-3 bg-background-100 px-edge">
      <AccountTableLine
        cells={columns.map((column) => (
          <Text key={column} numberOfLines={1} className="text-typography-500 text-xs">
            {column}
          </Text>
        ))}
      />
      {/* As wide as the menus of the rows. */}
      <View className="w-8" />
    </View>
  );
}
