import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Circle, Svg } from 'react-native-svg';
import { useCSSVariable } from 'uniwind';
import { useLocale } from '#/library/locale/LocaleProvider';

export type ChartItem = { name: string; value: number; color: string };

const SIZE = 100;
const THICKNESS = 12;
const RADIUS = (SIZE - THICKNESS) / 2;
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;
const GAP = 1;
/** Of a part that is hardly wider than the gap after it. */
const GREATEST_GAP_SHARE = 0.3;

type Props = {
  items: readonly ChartItem[];
  /** In pixels. */
  height: number;
  /** Stands within the ring, as the total does. */
  children?: ReactNode;
  testID?: string;
};

/** Parts of a whole. What is not above zero has no part in it. */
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
        {parts.length === 0 && (
          <Circle cx={SIZE / 2} cy={SIZE / 2} r={RADIUS} fill="none" stroke={track} strokeWidth={THICKNESS} />
        )}
        {parts.map(({ value, color }, index) => {
          const length = (value / total) * CIRCUMFERENCE;
          const start = turned;
          turned += length;
          const drawn = parts.length > 1 ? length - Math.min(GAP, length * GREATEST_GAP_SHARE) : length;
          return (
            <Circle
              // biome-ignore lint/suspicious/noArrayIndexKey: two parts may share their name
              key={index}
              cx={SIZE / 2}
              cy={SIZE / 2}
              r={RADIUS}
              fill="none"
              stroke={color}
              strokeWidth={THICKNESS}
              strokeDasharray={[drawn, CIRCUMFERENCE - drawn]}
              strokeDashoffset={-start}
              // From the top on, in reading direction.
              transform={`matrix(0 -1 -1 0 ${SIZE} ${SIZE})`}
            />
          );
        })}
      </Svg>
      {children && <View className="absolute items-center">{children}</View>}
    </View>
  );
}
