import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useLocale } from '../library/locale/LocaleProvider';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

const MOST_SHOWN = 9;

type Props = {
  show: boolean;
  /** How many things wait; without it, only a dot is shown. */
  count?: number;
  children: ReactNode;
  /** Moves the dot, where `children` are larger than the thing that it marks. */
  dotClassName?: string;
  testID?: string;
};

/** Marks something that waits to be seen to. */
export const NotificationDot = ({ show, count = 0, children, dotClassName, testID = 'notification-dot' }: Props) => (
  <View>
    {children}
    {show && (
      <View
        testID={testID}
        className={mergeClasses(
          'pointer-events-none absolute items-center justify-center rounded-full border border-background-0 bg-error-600',
          count > 0 ? '-end-1.5 -top-1.5 min-h-4 min-w-4 px-1' : '-end-0.5 -top-0.5 size-2.5',
          dotClassName,
        )}
      >
        {count > 0 && <Count of={count} />}
      </View>
    )}
  </View>
);

function Count({ of: count }: { of: number }) {
  const { numberFormatter } = useLocale();
  const text = numberFormatter.format(Math.min(count, MOST_SHOWN));
  return <Text className="font-num text-2xs text-background-0">{count > MOST_SHOWN ? `${text}+` : text}</Text>;
}
