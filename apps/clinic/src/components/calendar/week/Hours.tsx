import { View } from 'react-native';
import { HeaderColumn } from '../cells/HeaderColumn';
import { CurrentTimeLabel } from './CurrentTimeLabel';
import type { ShownRows } from './shownRows';
import { WholeDay } from './WholeDay';

type Props = { rows: ShownRows; width: number };

/** The time of day, beside the pages. */
export const Hours = ({ rows, width }: Props) => (
  <View className="overflow-hidden border-outline-300 border-e" style={{ width }}>
    <WholeDay rows={rows}>
      <HeaderColumn />
      <CurrentTimeLabel />
    </WholeDay>
  </View>
);
