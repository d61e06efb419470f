import { useRef, useState } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../../utils/mergeClasses';
import { Text } from '../Text';
import { useDrag } from '../useDrag';
import { pointOf, positionAt } from './dial';

const INNER_SHARE = 0.62;

type Props = {
  label: string;
  value: number;
  isInnerValue?: boolean;
  /** Called once for each tap or finished drag. */
  onChange: (position: number, isInner: boolean) => void;
  onComplete?: () => void;
  segments: number;
  interval: number;
  innerSegments?: number;
  size: number;
  formatLabel: (position: number) => string;
  formatInnerLabel?: (position: number) => string;
};

type Chosen = { position: number; isInner: boolean };

/** A clock's dial that is tapped, or turned by its hand. */
export function CircularPickerV2({
  label,
  value,
  isInnerValue = false,
  onChange,
  onComplete,
  segments,
  interval,
  innerSegments = 0,
  size,
  formatLabel,
  formatInnerLabel = String,
}: Props) {
  const [dragged, setDragged] = useState<Chosen | null>(null);
  const latest = useRef<Chosen>({ position: value, isInner: isInnerValue });
  const center = size / 2;
  const radius = center - 24;
  const innerRadius = radius * INNER_SHARE;
  const shown = dragged ?? { position: value, isInner: isInnerValue };

  const { ref, area, handle } = useDrag({
    onFollow: ({ x, y }) => {
      const innerBelow = innerSegments > 0 ? (radius + innerRadius) / 2 : 0;
      latest.current = positionAt({ x, y, center, segments, innerBelow });
      setDragged(latest.current);
    },
    onFinish: () => {
      setDragged(null);
      onChange(latest.current.position, latest.current.isInner);
      onComplete?.();
    },
    onCancel: () => setDragged(null),
  });

  const handLength = shown.isInner ? innerRadius : radius;
  const tip = pointOf(shown.position, segments, handLength);
  const numbers = (count: number, step: number, isInner: boolean, format: (position: number) => string) =>
    Array.from({ length: Math.ceil(count / step) }, (_, index) => index * step).map((position) => {
      const { x, y } = pointOf(position, count, isInner ? innerRadius : radius);
      const isChosen = shown.position === position && shown.isInner === isInner;
      return (
        <View
          key={`${isInner}${position}`}
          className={mergeClasses(
            'absolute size-[36px] items-center justify-center rounded-full',
            isChosen && 'bg-primary-600',
          )}
          style={{ left: center + x - 18, top: center + y - 18 }}
        >
          <Text className={mergeClasses('font-num text-sm', isChosen && 'font-num-bold text-background-0')}>
            {format(position)}
          </Text>
        </View>
      );
    });

  return (
    <View
      ref={ref}
      aria-label={label}
      aria-hidden
      className="touch-pan-y self-center rounded-full bg-background-100"
      style={{ width: size, height: size }}
      {...area}
      {...{ dir: 'ltr' }}
    >
      <View pointerEvents="none" className="absolute inset-0">
        <View
          className="absolute w-[2px] bg-primary-600"
          style={{
            left: center - 1,
            top: center - handLength,
            height: handLength,
            transformOrigin: 'bottom',
            transform: [{ rotate: `${(shown.position / segments) * 360}deg` }],
          }}
        />
        <View
          className="absolute size-[8px] rounded-full bg-primary-600"
          style={{ left: center - 4, top: center - 4 }}
        />
        {numbers(segments, interval, false, formatLabel)}
        {innerSegments > 0 && numbers(innerSegments, 1, true, formatInnerLabel)}
      </View>
      <View
        className="absolute size-[44px] touch-none"
        style={{ left: center + tip.x - 22, top: center + tip.y - 22 }}
        {...handle}
      />
    </View>
  );
}
