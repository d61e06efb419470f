/*
 * Draws a bar filled to a share of its width and gives assistive technology the same share in
 * whole percent. While the share is unknown, it shows a short stub and leaves the numbers out.
 */
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';

const STUB_PERCENT = 8;

/**
 * Limits first, then rounds: 0.456 gives 46, 1.7 gives 100, and NaN or an infinite value gives 0.
 */
const percentOf = (value: number) => (Number.isFinite(value) ? Math.round(Math.min(1, Math.max(0, value)) * 100) : 0);

type Props = {
  /** From 0 to 1; null while nobody knows how much is left. */
  value: number | null;
  /**
   * Only "positive" changes the colour; any other text looks like none.
   */
  tone?: string;
  label?: string;
  className?: string;
  testID?: string;
};

export function ProgressBar({ value, tone, label = 'التقدّم', className, testID }: Props) {
  const percent = value === null ? STUB_PERCENT : percentOf(value);
  return (
    <View
      testID={testID}
      role="progressbar"
      aria-label={label}
      aria-valuemin={value === null ? undefined : 0}
      aria-valuemax={value === null ? undefined : 100}
      aria-valuenow={value === null ? undefined : percent}
      aria-valuetext={value === null ? '…' : undefined}
      className={mergeClasses('h-1.5 w-full overflow-hidden rounded-full bg-background-300', className)}
    >
      <View
        className={mergeClasses('h-full rounded-full', tone === 'positive' ? 'bg-success-600' : 'bg-primary-600')}
        style={{ width: `${percent}%` }}
      />
    </View>
  );
}
