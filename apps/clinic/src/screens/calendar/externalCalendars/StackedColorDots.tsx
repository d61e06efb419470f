/*
 * Draws up to three small overlapping circles, one for each colour, after turning each colour into
 * an accessible fill and border.
 */
import { View } from 'react-native';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';

/**
 * Further colours are dropped without a sign that there are more.
 */
const MAX_DOTS = 3;
const SIZE = 12;
/**
 * Each dot after the first adds 12 - 6 = 6 to the width, so three dots take 24.
 */
const OVERLAP = 6;

/** The colours of one or more calendars. */
export function StackedColorDots({ colors }: { colors: readonly (string | null)[] }) {
  const getColors = useGetAccessibleColors();
  return (
    <View className="shrink-0 flex-row">
      {colors.slice(0, MAX_DOTS).map((color, index) => {
        const { highlighted, border } = getColors(color);
        return (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: two calendars may have the same colour
            key={index}
            className="rounded-full border"
            style={{
              width: SIZE,
              height: SIZE,
              marginStart: index > 0 ? -OVERLAP : 0,
              backgroundColor: highlighted,
              borderColor: border,
            }}
          />
        );
      })}
    </View>
  );
}
