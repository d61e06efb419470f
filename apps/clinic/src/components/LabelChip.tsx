import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';
import { useGetAccessibleColors } from './useGetAccessibleColors';

/** A word of the clinic's own, in the colour that was chosen for it. */
export function LabelChip({ name, color, className }: { name: string; color?: string | null; className?: string }) {
  const colors = useGetAccessibleColors()(color);
  return (
    <View
      className={mergeClasses('h-6 flex-row items-center rounded-full border px-2', className)}
      style={{ backgroundColor: colors.background, borderColor: colors.border }}
    >
      <Text numberOfLines={1} className="font-medium text-xs" style={{ color: colors.text }}>
        {name}
      </Text>
    </View>
  );
}
