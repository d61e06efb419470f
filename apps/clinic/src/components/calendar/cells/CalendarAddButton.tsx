import Plus from 'lucide-react-native/icons/plus';
import { Pressable, View, type ViewStyle } from 'react-native';
import { Icon } from '#/components/Icon';
import type { TriggerProps } from '#/components/layers/ResponsiveLayer';
import { useLabelInRow } from '#/components/rowName';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = Partial<TriggerProps> & {
  label: string;
  /** Whether the label is shown beside the plus. */
  expanded?: boolean;
  className?: string;
  style?: ViewStyle;
  testID?: string;
};

/** Adds something to an empty place of the calendar. Without `onPress` it is only a hint, which takes no presses. */
export function CalendarAddButton({ label, expanded, onPress, className, ...props }: Props) {
  const spoken = useLabelInRow(label);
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
    <Pressable role="button" aria-label={spoken} className={look} onPress={onPress} {...props}>
      {content}
    </Pressable>
  ) : (
    <View {...props} aria-hidden pointerEvents="none" className={look}>
      {content}
    </View>
  );
}
