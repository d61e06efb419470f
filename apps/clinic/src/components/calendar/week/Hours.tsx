import { View } from 'react-native';
import { HeaderColumn } from '../cells/HeaderColumn';
import { CurrentTimeLabel } from './CurrentTimeLabel';
import type { ShownRows } from './shownRows';
import { WholeDay } from './WholeDay';

type Props = { rows: ShownRows; width: number };

// One element for good: turning a page draws none of it anew.
const labels = (
  <>
    <HeaderColumn />
    <CurrentTimeLabel />
  </>
);

/** The time of day, beside the pages. */
export const Hours = ({ rows, width }: Props) => (
  <View className="overflow-hidden border-outline-300 border-e" style={{ width }}>
    <WholeDay rows={rows}>{labels}</WholeDay>
  </View>
);
