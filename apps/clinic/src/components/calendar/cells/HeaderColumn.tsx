import { useValue } from '@legendapp/state/react';
import { memo } from 'react';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTimeOfDayCached } from '#/library/locale/timeOfDayTexts';
import { useGrid$ } from '../calendarContext';
import { dayPercent } from '../cells';
import { CurrentTimeLabel } from './CurrentTimeLabel';
import { type HourLabel, hourLabels, shiftOfNow } from './hourLabels';

const places = { top: 'justify-start', bottom: 'justify-end' };

/** Without a height, so that its text lies around the hour's line, below it or above it. */
const HourCell = memo(({ row, hour, edge, numRows }: HourLabel & { numRows: number }) => (
  <View
    className={`absolute end-2 h-0 ${edge ? places[edge] : 'justify-center'}`}
    style={{ top: dayPercent(row, numRows) }}
  >
    <Text className="text-typography-600">{formatTimeOfDayCached(useLocale().clockHourFormatter, hour * 60)}</Text>
  </View>
));

type Props = {
  /** In minutes since midnight, where one of the days is today. */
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
        <HourCell key={label.hour} numRows={numRows} {...label} />
      ))}
      {now !== undefined && shift !== undefined && (
        <CurrentTimeLabel minutes={now} shift={shift} isFirstDay={isFirstDayToday} />
      )}
    </>
  );
});
