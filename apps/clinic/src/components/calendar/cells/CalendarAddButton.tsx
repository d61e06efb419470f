import Plus from 'lucide-react-native/icons/plus';
import type { Ref } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../../../utils/mergeClasses';
import { Icon } from '../../Icon';
import { Text } from '../../Text';

type Props = {
  ref?: Ref<View>;
  label: string;
  /** Whether the label is written too. */
  expanded?: boolean;
  /** Left out where what lies below takes the press. */
  onPress?: () => void;
  className?: string;
  testID?: string;
};

/** Adds something to an empty place of the calendar. */
export function CalendarAddButton({ ref, label, expanded, onPress, className, testID }: Props) {
  const look = mergeClasses(
    'z-50 flex-row items-center justify-center gap-1 rounded-sm',
    onPress && 'active:bg-background-200 web:hover:bg-background-100',
    className,
  );
  const content = (
    <>
      <Icon as={Plus} className="size-3.5 text-typography-600" />
      {expanded && (
        <Text numberOfLines={1} className="text-typography-700 text-xs">
          {label}
        </Text>
      )}
    </>
  );
  return onPress ? (
    <Pressable ref={ref} role="button" aria-label={label} testID={testID} className={look} onPress={onPress}>
      {content}
    </Pressable>
  ) : (
    <View ref={ref} aria-hidden pointerEvents="none" testID={testID} className={look}>
      {content}
    </View>
  );
}
