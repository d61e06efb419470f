/*
 * Turns drags, arrow keys and screen reader actions into a number between `min` and `max`. All
 * three go through `choose`, which snaps to a step, keeps the range and calls `onChange` if the
 * value differs. The caller holds the value, and the bar and its knob are drawn from it as a
 * percentage.
 */
import { View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '../utils/mergeClasses';
import { DISABLED_LATER } from './inputLook';
import { useDrag } from './useDrag';

type Props = {
  label: string;
  /** Null until one was chosen. */
  value: number | null;
  /** The value as screen readers tell it; by default, its percentage of the range. */
  valueText?: string;
  min?: number;
  max?: number;
  /**
   * Must not be zero, since `choose` divides by it. Steps are counted from `min`, not from zero.
   */
  step?: number;
  isDisabled?: boolean;
  onChange: (value: number) => void;
  testID?: string;
};

/**
 * Left increases and right decreases, because the bar grows from right to left.
 */
const KEYS: Record<string, number> = { ArrowLeft: 1, ArrowUp: 1, ArrowRight: -1, ArrowDown: -1 };

/** A value between two others, by finger, mouse or arrow keys. It grows from right to left, as reading does. */
export function Slider({
  label,
  value,
  valueText,
  min = 0,
  max = 100,
  step = 1,
  isDisabled = false,
  onChange,
  testID,
}: Props) {
  const { percentFormatter } = useLocale();
  // With no value yet, keys start from `min`: at 0 with step 1, the first increase gives 1.
  const known = value ?? min;
  // From 10 to 30, a value of 25 gives 75. `|| 1` avoids dividing by zero when both ends are
  // equal.
  const percent = ((Math.min(max, Math.max(min, known)) - min) / (max - min || 1)) * 100;

  const choose = (wanted: number) => {
    const stepped = min + Math.round((wanted - min) / step) * step;
    // Rounding clears floating-point residue, such as 0.30000000000000004. Clamping comes last, as
    // a step may overshoot: from 0 to 10 by 4, 10 snaps to 12 and returns to 10.
    const next = Math.min(max, Math.max(min, Number(stepped.toFixed(6))));
    if (next !== value) onChange(next);
  };
  const { ref, area } = useDrag({
    isDisabled,
    // Measured from the right edge: at x 50 of 200, three quarters of the range.
    onFollow: ({ x, width }) => choose(min + ((width - x) / width) * (max - min)),
  });
  const keyboard = {
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      const direction = KEYS[event.key];
      // Other keys leave here before `preventDefault`, so Tab still moves the focus.
      if (!direction || isDisabled) return;
      event.preventDefault();
      choose(known + direction * step);
    },
  };

  return (
    <View
      ref={ref}
      testID={testID}
      role="slider"
      tabIndex={isDisabled ? -1 : 0}
      aria-label={label}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={value ?? undefined}
      aria-valuetext={valueText ?? percentFormatter.format(percent / 100)}
      aria-disabled={isDisabled}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) =>
        choose(known + (nativeEvent.actionName === 'increment' ? step : -step))
      }
      className={mergeClasses(
        'h-11 w-full cursor-pointer touch-pan-y justify-center rounded-md web:focus-visible:outline-2 web:focus-visible:outline-primary-600',
        isDisabled && `opacity-40 ${DISABLED_LATER}`,
      )}
      {...area}
      {...keyboard}
    >
      <View className="h-1 w-full rounded-full bg-background-300">
        <View className="h-full rounded-full bg-primary-600" style={{ width: `${percent}%` }} />
      </View>
      <View className="absolute start-0 items-end" style={{ width: `${percent}%` }}>
        <View
          className={mergeClasses(
            '-me-3 size-6 rounded-full border-2 border-primary-600 bg-background-0 shadow-sm',
            value === null && 'border-outline-300 border-dashed',
          )}
        />
      </View>
    </View>
  );
}
