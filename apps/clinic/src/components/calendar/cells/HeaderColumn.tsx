import { useValue } from '@legendapp/state/react';
import { memo } from 'react';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatClockTimeCached, formatTimeOfDayCached } from '#/library/locale/timeOfDayTexts';
import { useGrid$ } from '../calendarContext';
import { dayPercent } from '../cells';
import { MINUTES_OF_DAY } from '../dayTime';
import { type HourLabel, hourLabels, shiftOfNow } from './hourLabels';

const places = { top: 'justify-start', bottom: 'justify-end' };

/** An hour's label. Its box has no height, so that the text is centred on the hour's line, or is below or above it. */
const HourLabelCell = memo(({ row, hour, edge, numRows }: HourLabel & { numRows: number }) => (
  <View
    className={`absolute end-2 h-0 ${edge ? places[edge] : 'justify-center'}`}
    style={{ top: dayPercent(row, numRows) }}
  >
    <Text className="text-typography-600">{formatTimeOfDayCached(useLocale().clockHourFormatter, hour * 60)}</Text>
  </View>
));

type NowProps = {
  minutes: number;
  /** How far the label's middle lies below the line of the current time, in points. */
  shift: number;
  isFirstDay: boolean;
};

/** The current time, among the hours beside the grid. */
function CurrentTimeLabel({ minutes, shift, isFirstDay }: NowProps) {
  const { clockFormatter } = useLocale();
  return (
    <View className="absolute start-0 end-0 h-0 justify-center" style={{ top: dayPercent(minutes, MINUTES_OF_DAY) }}>
      {/* The half of the line's dot that lies before the first day; the pages cut it off there. */}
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

type Props = {
  /** The current time in minutes since midnight; undefined unless one of the days is today. */
  now?: number;
  isFirstDayToday?: boolean;
};

/** The hours beside the grid. It fills the whole day, from midnight to midnight. */
export const HeaderColumn = memo(({ now, isFirstDayToday = false }: Props) => {
  const grid$ = useGrid$();
  const numRows = useValue(grid$.numRows);
  const firstVisibleRow = useValue(grid$.firstVisibleRow);
  const lastVisibleRow = useValue(grid$.lastVisibleRow);
  const hourHeight = (useValue(grid$.cellHeight) * numRows) / 24;
  const rows = { numRows, firstVisibleRow, lastVisibleRow };
  const shift = now === undefined ? undefined : shiftOfNow(rows, hourHeight, now);
  return (
    <>
      {hourLabels(rows, hourHeight, now).map((label) => (
        <HourLabelCell key={label.hour} numRows={numRows} {...label} />
      ))}
      {now !== undefined && shift !== undefined && (
        <CurrentTimeLabel minutes={now} shift={shift} isFirstDay={isFirstDayToday} />
      )}
    </>
  );
});
