import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useLocale } from '../../library/locale/LocaleProvider';
import { mergeClasses } from '../../utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import { useDrawnCount } from '../lists/useDrawnCount';
import { Text } from '../Text';
import type { ChartItem } from './DonutChart';

export type LegendItem = ChartItem & {
  /** Stands in the item's colour in place of its dot. */
  icon?: IconComponent;
  /** At the end of the row: how much it is. */
  endText: ReactNode;
};

type Props = { data: readonly LegendItem[]; showPercentages?: boolean; className?: string };

/** More rows than these scroll within the legend. */
const MOST_IN_SIGHT = 10;

/** What the parts of a ring stand for, in its order: name, share and amount. */
export function Legend({ data, showPercentages = true, className }: Props) {
  const { percentFormatter } = useLocale();
  const total = data.reduce((sum, { value }) => sum + value, 0);
  const drawnCount = useDrawnCount(data.length);
  const shareOf = (value: number) =>
    // A loss of next to nothing would be "-0 %".
    showPercentages && total !== 0 ? `(${percentFormatter.format(Math.round((value / total) * 100) / 100 || 0)})` : '';
  return (
    <ScrollView
      nestedScrollEnabled
      className={mergeClasses('w-full grow-0', data.length > MOST_IN_SIGHT && 'max-h-80', className)}
    >
      {data.slice(0, drawnCount).map(({ name, value, color, icon, endText }, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: two items may share their name
          key={index}
          className={mergeClasses(
            'flex-row flex-wrap items-center gap-x-3 py-1.5',
            index > 0 && 'border-outline-100 border-t',
          )}
        >
          {/* An amount that leaves no room for some letters of the name goes below it. */}
          <View className="shrink grow basis-32 flex-row items-center gap-2">
            {icon ? (
              <Icon as={icon} color={color} className="size-3.5 shrink-0" />
            ) : (
              <View
                className={mergeClasses(
                  'size-3.5 shrink-0 rounded-full',
                  value < 0 && 'border-2 border-typography-500',
                )}
                // The ring has no place for what is below zero.
                style={value < 0 ? undefined : { backgroundColor: color }}
              />
            )}
            <View className="shrink flex-row gap-1">
              <Text numberOfLines={1} className="shrink text-sm">
                {name}
              </Text>
              {shareOf(value) && <Text className="shrink-0 text-sm text-typography-500">{shareOf(value)}</Text>}
            </View>
          </View>
          <View className="ms-auto shrink-0">{endText}</View>
        </View>
      ))}
    </ScrollView>
  );
}
