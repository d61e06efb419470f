import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useIsTouch } from '../viewport';
import { DonutChart } from './DonutChart';
import { Legend, type LegendItem } from './Legend';

/** The ring's diameter in points, for fingers and for a mouse. */
const [RING_FOR_TOUCH, RING] = [200, 184];

/** How wide a text within the ring may be by `widthOfWords`, which takes digits for a little narrower than they are. */
export const ROOM_IN_RING = 108;

type Props = {
  items: readonly LegendItem[];
  showPercentages?: boolean;
  /** Within the ring, usually its total. */
  children?: ReactNode;
};

/** Parts of a whole: the ring, and below it what its colours stand for. */
export const RingWithLegend = ({ items, showPercentages, children }: Props) => (
  <View className="gap-3">
    <View className="items-center">
      <DonutChart items={items} height={useIsTouch() ? RING_FOR_TOUCH : RING}>
        {children}
      </DonutChart>
    </View>
    <Legend data={items} showPercentages={showPercentages} />
  </View>
);
