import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTimeOfDayPartsCached } from '#/library/locale/timeOfDayTexts';
import { useGrid$ } from '../calendarContext';
import { dayPercent } from '../cells';
import { type HourLabel, hourLabels } from './hourLabels';

const places = { top: 'justify-start', bottom: 'justify-end' };

/** The box has no height, so that the text lies around the hour's line, below it or above it. */
function HourLabelCell({ row, hour, edge, numRows }: HourLabel & { numRows: number }) {
  const parts = formatTimeOfDayPartsCached(useLocale().clockHourFormatter, hour * 60);
  return (
    <View
      className={`absolute end-2 h-0 ${edge ? places[edge] : 'justify-center'}`}
      style={{ top: dayPercent(row, numRows) }}
    >
      <Text className="text-typography-600">
        {parts.map(({ type, value }) => (
          <Text key={type} className={`text-typography-600 ${type === 'hour' ? 'font-num' : 'font-sans'}`}>
            {value}
          </Text>
        ))}
      </Text>
    </View>
  );
}

/** The hours beside the grid. It fills the whole day, from midnight to midnight. */
export function HeaderColumn() {
  const grid$ = useGrid$();
  const numRows = useValue(grid$.numRows);
  const firstVisibleRow = useValue(grid$.firstVisibleRow);
  const lastVisibleRow = useValue(grid$.lastVisibleRow);
  const hourHeight = (useValue(grid$.cellHeight) * numRows) / 24;
  return hourLabels({ numRows, firstVisibleRow, lastVisibleRow }, hourHeight).map((label) => (
    <HourLabelCell key={label.hour} numRows={numRows} {...label} />
  ));
}
