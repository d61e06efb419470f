import EyeOff from 'lucide-react-native/icons/eye-off';
import { Pressable } from 'react-native';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import type { HiddenItems } from '../pages/hiddenItems';
import { hideOffDays$, hideOffHours$ } from '../workHours/calendarHours';

const DOT = '\u2002·\u2002';

/**
 * Counts the items on hidden days and hours, and shows these at a press. Only for touch devices: a mouse has buttons
 * for that at the edges of the grid.
 */
export function HiddenItemsLine({ beforeWork, afterWork, onOffDays }: HiddenItems) {
  const isTouch = useIsTouch();
  const parts = [
    beforeWork && `قبل الدوام: ${beforeWork}`,
    afterWork && `بعد الدوام: ${afterWork}`,
    onOffDays && `في أيام العطلة: ${onOffDays}`,
  ].filter(Boolean);
  if (!isTouch || parts.length === 0) return null;
  const show = () => {
    if (beforeWork || afterWork) hideOffHours$.set(false);
    if (onOffDays) hideOffDays$.set(false);
  };
  return (
    <Pressable
      role="button"
      testID="calendar-hidden-items"
      onPress={show}
      className="min-h-11 flex-row items-center gap-2 border-outline-200 border-b bg-background-50 px-edge py-1 active:bg-background-200"
    >
      <Icon as={EyeOff} className="size-4 shrink-0 text-typography-500" />
      <Text className="min-w-0 flex-1 text-typography-700 text-xs">{parts.join(DOT)}</Text>
      <Text className="shrink-0 font-medium text-primary-700 text-xs">إظهار</Text>
    </Pressable>
  );
}
