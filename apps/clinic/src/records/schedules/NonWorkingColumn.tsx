import { View } from 'react-native';
import { dayPercent } from '#/components/calendar/cells';
import type { RowRange } from './nonWorkingRowRanges';

type Props = {
  nonWorkingRanges: readonly RowRange[];
  /** Of the whole day. */
  numRows: number;
  testID: string;
};

/** A day's column behind a calendar, darker where nobody works. */
export const NonWorkingColumn = ({ nonWorkingRanges, numRows, testID }: Props) => (
  <View testID={testID} className="flex-1">
    {nonWorkingRanges.map(({ from, to }) => (
      <View
        key={from}
        className="absolute start-0 end-0 bg-background-100"
        style={{ top: dayPercent(from, numRows), height: dayPercent(to - from, numRows) }}
      />
    ))}
  </View>
);
