/*
 * Draws a dial with one or two rings of numbers and turns touches into positions on it. While a
 * finger or pointer is down, each movement is kept as a draft that the hand and the numbers
 * follow; the caller hears of it when the gesture finishes. Outside of a gesture the dial shows
 * the caller's value, so the caller must store what `onChange` reports. Drawn parts are placed by
 * offsets from the dial's centre, which `pointOf` gives.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';
import { useDrag } from '../useDrag';
import { type DialMeasures, dialMeasures, NUMBER_SIZE, numberAt, pointOf, positionAt } from './dial';

export type DialProps = {
  label: string;
  value: number;
  /**
   * Tells on which ring `value` lies, since both rings may have the same position.
   */
  isInnerValue?: boolean;
  /** Called once for each tap or finished drag. */
  onChange: (position: number, isInner: boolean) => void;
  /**
   * Called right after `onChange`, for the same gesture.
   */
  onComplete?: () => void;
  segments: number;
  /** Every `interval`th position has a number. */
  interval: number;
  /**
   * With the default of 0 there is no inner ring: no numbers are drawn for it.
   */
  innerSegments?: number;
  innerInterval?: number;
  size: number;
  measures?: DialMeasures;
  formatLabel: (position: number) => string;
  formatInnerLabel?: (position: number) => string;
  showTicks?: boolean;
  /** Every `tickInterval`th tick is a long one. */
  tickInterval?: number;
  /** The colour of the hand and the chosen tick; by default, the clinic's. */
  activeColor?: string;
  /** The colour of the long ticks. */
  inactiveColor?: string;
};

/**
 * A place on the dial; the position alone doesn't tell the ring.
 */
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
  innerInterval = 1,
  size,
  measures = dialMeasures(size),
  formatLabel,
  formatInnerLabel = String,
  showTicks = false,
  tickInterval = 1,
  activeColor,
  inactiveColor,
}: DialProps) {
  const [dragged, setDragged] = useState<Chosen | null>(null);
  // `onFinish` reads the last place from this ref, because the state in its closure may be older
  // than the last movement.
  const latest = useRef<Chosen>({ position: value, isInner: isInnerValue });
  const center = size / 2;
  // The draft goes before the caller's value, so the hand follows the gesture although `value` is
  // still the old one.
  const shown = dragged ?? { position: value, isInner: isInnerValue };

  const { ref, area, handle } = useDrag({
    onFollow: ({ x, y, isTap }) => {
      const place = { x, y, center, segments };
      // Without inner segments the limit is 0, so that touches near the centre aren't taken for an
      // inner ring.
      const touched = positionAt({ ...place, innerBelow: innerSegments > 0 ? measures.innerBelow : 0 });
      // A tap on the outer ring goes to the number that `numberAt` finds. A drag doesn't ask for
      // one, so it can also stop between the numbers.
      const number = isTap && !touched.isInner ? numberAt({ ...place, interval, radius: measures.numbers }) : undefined;
      latest.current = { ...touched, position: number ?? touched.position };
      setDragged(latest.current);
    },
    onFinish: () => {
      // From here the props decide again: if the caller keeps its old value, the hand goes back to
      // it.
      setDragged(null);
      onChange(latest.current.position, latest.current.isInner);
      onComplete?.();
    },
    // Drops the draft without a report, and the hand returns to `value`.
    onCancel: () => setDragged(null),
  });

  const handLength = shown.isInner ? measures.innerHand : measures.hand;
  // Relative to the centre. The grip of 44 pixels is laid around this point, hence the 22 taken
  // off on both axes.
  const tip = pointOf(shown.position, segments, handLength);
  // Spread last into the styles, where it overrides the class's colour; empty, it leaves that
  // colour in force.
  const active = activeColor ? { backgroundColor: activeColor } : {};
  // Every `step`th position below `count`: 60 and 5 give 0, 5, up to 55, and a count of 0 gives
  // none.
  const positions = (count: number, step: number) =>
    Array.from({ length: Math.ceil(count / step) }, (_, index) => index * step);

  return (
    <View
      ref={ref}
      aria-label={label}
      aria-hidden
      className="touch-pan-y self-center rounded-full bg-background-100 [direction:ltr]"
      style={{ width: size, height: size }}
      {...area}
    >
      <View pointerEvents="none" className="absolute inset-0">
        {showTicks &&
          positions(segments, 1).map((position) => {
            // With a `tickInterval` of 5, the ticks 0, 5 and 10 are long; with the default of 1,
            // all are.
            const isLong = position % tickInterval === 0;
            const isChosen = position === shown.position;
            const [width, height] = isLong ? [2, 15] : [1, 10];
            // The middle of the tick. Half its width and height are taken off below, so that it
            // turns around this point.
            const { x, y } = pointOf(position, segments, measures.ticks);
            return (
              <View
                key={position}
                className={mergeClasses(
                  'absolute',
                  isLong ? 'bg-outline-400' : 'bg-outline-300',
                  isChosen && 'bg-primary-600',
                )}
                style={{
                  width,
                  height,
                  left: center + x - width / 2,
                  top: center + y - height / 2,
                  transform: [{ rotate: `${(position / segments) * 360}deg` }],
                  ...(isLong && inactiveColor && { backgroundColor: inactiveColor }),
                  ...(isChosen && active),
                }}
              />
            );
          })}
        <View
          className="absolute w-[2px] bg-primary-600"
          style={{
            left: center - 1,
            top: center - handLength,
            height: handLength,
            transformOrigin: 'bottom',
            transform: [{ rotate: `${(shown.position / segments) * 360}deg` }],
            ...active,
          }}
        />
        <View
          className="absolute size-[8px] rounded-full bg-primary-600"
          style={{ left: center - 4, top: center - 4, ...active }}
        />
        {positions(segments, interval).map((position) => (
          <ClockNumber
            key={position}
            label={formatLabel(position)}
            center={center}
            at={pointOf(position, segments, measures.numbers)}
            isChosen={!shown.isInner && shown.position === position}
          />
        ))}
        {positions(innerSegments, innerInterval).map((position) => (
          <ClockNumber
            key={position}
            label={formatInnerLabel(position)}
            center={center}
            at={pointOf(position, innerSegments, measures.innerNumbers)}
            isChosen={shown.isInner && shown.position === position}
          />
        ))}
      </View>
      <View
        className="absolute size-[44px] touch-none"
        style={{ left: center + tip.x - 22, top: center + tip.y - 22 }}
        {...handle}
      />
    </View>
  );
}

/**
 * `at` is the offset of the number's middle from the dial's centre, not from its corner.
 */
type NumberProps = { label: string; center: number; at: { x: number; y: number }; isChosen: boolean };

/**
 * The box is centred on its point: with a centre of 100 and an `at.x` of 80, its middle lies 180
 * from the left edge.
 */
const ClockNumber = ({ label, center, at, isChosen }: NumberProps) => (
  <View
    className={mergeClasses('absolute items-center justify-center rounded-full', isChosen && 'bg-primary-600')}
    style={{
      width: NUMBER_SIZE,
      height: NUMBER_SIZE,
      left: center + at.x - NUMBER_SIZE / 2,
      top: center + at.y - NUMBER_SIZE / 2,
    }}
  >
    <Text className={mergeClasses('font-num text-sm', isChosen && 'font-num-bold text-background-0')}>{label}</Text>
  </View>
);
