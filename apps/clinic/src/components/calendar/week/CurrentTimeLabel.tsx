/*
 * Shows the clock time at the height of the current minute, and nothing if there is no current
 * time or the shown page lacks that day. The box has no height and centres its content, so the
 * middle of the label meets the line: 14:30 is minute 870, about 60.4% of the day.
 */
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatClockTimeCached, minuteOfClock } from '#/library/locale/timeOfDayTexts';
import { dayPercent } from '../cells';
import { MINUTES_OF_DAY } from '../dayTime';
import { useWeekViewProps } from './weekViewProps';

/** The time beside the line that shows it. */
export function CurrentTimeLabel() {
  const { currentTime, page } = useWeekViewProps();
  const { clockFormatter } = useLocale();
  // Asks the view's shown page, not the page context that `CurrentTimeLine` uses. A negative
  // column means that the day isn't on it.
  const column = currentTime ? page.axis.columnForDate(currentTime) : -1;
  if (!currentTime || column < 0) return null;
  const minutes = minuteOfClock(currentTime);
  return (
    <View className="absolute start-0 end-0 h-0 justify-center" style={{ top: dayPercent(minutes, MINUTES_OF_DAY) }}>
      {/* Half of the dot before the first day: the pages end there. */}
      {column === 0 && <View className="absolute -end-1 size-2 rounded-full bg-typography-900" />}
      <View className="me-2 self-end rounded-full bg-typography-900 px-2 py-0.5">
        <Text className="font-num text-2xs text-background-0">{formatClockTimeCached(clockFormatter, minutes)}</Text>
      </View>
    </View>
  );
}
