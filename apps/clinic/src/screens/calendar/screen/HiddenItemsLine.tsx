import EyeOff from 'lucide-react-native/icons/eye-off';
import { Text } from '#/components/Text';
import type { HiddenItems } from '../pages/hiddenItems';
import { hideOffDays$, hideOffHours$ } from '../workHours/calendarHours';
import { ShowLine } from './ShowLine';

const DOT = '\u2002·\u2002';

/** Counts the items on hidden days and hours, and shows these at a press: nothing may vanish without a word. */
export function HiddenItemsLine({ beforeWork, afterWork, onOffDays }: HiddenItems) {
  const parts = [
    beforeWork && `قبل الدوام: ${beforeWork}`,
    afterWork && `بعد الدوام: ${afterWork}`,
    onOffDays && `في أيام العطلة: ${onOffDays}`,
  ].filter(Boolean);
  if (parts.length === 0) return null;
  const show = () => {
    if (beforeWork || afterWork) hideOffHours$.set(false);
    if (onOffDays) hideOffDays$.set(false);
  };
  return (
    <ShowLine testID="calendar-hidden-items" look="plain" icon={EyeOff} onPress={show}>
      <Text className="min-w-0 flex-1 text-typography-700 text-xs">{parts.join(DOT)}</Text>
    </ShowLine>
  );
}
