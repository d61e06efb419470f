import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatClockTimeCached } from '#/library/locale/timeOfDayTexts';
import { dayPercent } from '../cells';
import { MINUTES_OF_DAY } from '../dayTime';

type Props = {
  minutes: number;
  /** How far below the line its middle is. */
  shift: number;
  isFirstDay: boolean;
};

/** The time beside the line that shows it. */
export function CurrentTimeLabel({ minutes, shift, isFirstDay }: Props) {
  const { clockFormatter } = useLocale();
  return (
    <View className="absolute start-0 end-0 h-0 justify-center" style={{ top: dayPercent(minutes, MINUTES_OF_DAY) }}>
      {/* Half of the dot before the first day: the pages end there. */}
      {isFirstDay && <View className="absolute -end-1 size-2 rounded-full bg-typography-900" />}
      <View
        className="me-2 self-end rounded-full bg-typography-900 px-2 py-0.5"
        style={{ transform: [{ translateY: shift }] }}
      >
        <Text className="font-num text-2xs text-background-0">{formatClockTimeCached(clockFormatter, minutes)}</Text>
      </View>
    </View>
  );
}
