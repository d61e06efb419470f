import { View } from 'react-native';
import { minuteOfClock } from '#/library/locale/timeOfDayTexts';
import { useDayAxis } from '../calendarContext';
import { dayPercent } from '../cells';
import { MINUTES_OF_DAY } from '../dayTime';
import { useWeekViewProps } from './weekViewProps';

/** The line of the current time. It lies behind the blocks: a line across a name would look like strikethrough. */
export function CurrentTimeLine() {
  const { currentTime } = useWeekViewProps();
  const axis = useDayAxis();
  const column = currentTime ? axis.columnForDate(currentTime) : -1;
  if (!currentTime || column < 0) return null;
  return (
    <View
      testID="calendar-now"
      pointerEvents="none"
      className="absolute -mt-px h-0.5 bg-typography-900"
      style={{
        top: dayPercent(minuteOfClock(currentTime), MINUTES_OF_DAY),
        start: dayPercent(column, axis.numColumns),
        width: dayPercent(1, axis.numColumns),
      }}
    >
      <View className="absolute -start-1 -top-[3px] size-2 rounded-full bg-typography-900" />
    </View>
  );
}
