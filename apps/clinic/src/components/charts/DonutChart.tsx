import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Circle, Svg } from 'react-native-svg';
import { useCSSVariable } from 'uniwind';
import { useLocale } from '#/library/locale/LocaleProvider';
import { ringShape } from './ringShape';

export type ChartItem = { name: string; value: number; color: string };

const SIZE = 100;
const THICKNESS = 12;
const { circle, length: CIRCUMFERENCE } = ringShape(SIZE, THICKNESS);
const GAP = 1;
/** The gap's greatest share of a part, so that narrow parts stay visible. */
const GREATEST_GAP_SHARE = 0.3;

type Props = {
  items: readonly ChartItem[];
  /** In pixels. */
  height: number;
  /** Drawn within the ring, such as the total. */
  children?: ReactNode;
  testID?: string;
};

/** A ring of the parts of a whole. Values that are not above 0 are left out. */
export function DonutChart({ items, height, children, testID }: Props) {
  const { percentFormatter } = useLocale();
  const track = String(useCSSVariable('--color-background-300'));
  const parts = items.filter(({ value }) => value > 0);
  const total = parts.reduce((sum, { value }) => sum + value, 0);
  const described = parts.map(({ name, value }) => `${name} ${percentFormatter.format(value / total)}`).join('، ');
  let turned = 0;
  return (
    <View
      role="img"
      aria-label={described || 'لا بيانات'}
      testID={testID}
      className="items-center justify-center"
      style={{ width: height, height }}
    >
      <Svg width={height} height={height} viewBox={`0 0 ${SIZE} ${SIZE}`}>
        {parts.length === 0 && <Circle {...circle} stroke={track} />}
        {parts.map(({ value, color }, index) => {
          const length = (value / total) * CIRCUMFERENCE;
          const start = turned;
          turned += length;
          const drawn = parts.length > 1 ? length - Math.min(GAP, length * GREATEST_GAP_SHARE) : length;
          return (
            <Circle
              // biome-ignore lint/suspicious/noArrayIndexKey: two parts may share their name
              key={index}
              {...circle}
              stroke={color}
              strokeDasharray={[drawn, CIRCUMFERENCE - drawn]}
              strokeDashoffset={-start}
            />
          );
        })}
      </Svg>
      {children && <View className="absolute items-center">{children}</View>}
    </View>
  );
}
