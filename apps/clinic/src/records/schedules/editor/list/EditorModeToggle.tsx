import CalendarDays from 'lucide-react-native/icons/calendar-days';
import List from 'lucide-react-native/icons/list';
import { View } from 'react-native';
import { Button, ButtonIcon } from '../../../../components/Button';
import { quickActionPillTriggerClassName } from '../../../../components/pills/pillLook';
import { mergeClasses } from '../../../../utils/mergeClasses';

export type EditorMode = 'list' | 'calendar';

type Props = { mode: EditorMode; onChange: (mode: EditorMode) => void };

/** A week as a list of its days, or as a calendar. */
export function EditorModeToggle({ mode, onChange }: Props) {
  const propsOf = (value: EditorMode) =>
    ({
      variant: 'outline',
      action: 'secondary',
      'aria-pressed': value === mode,
      onPress: () => onChange(value),
      testID: `org-schedule-mode-${value}`,
      className: mergeClasses('w-11 px-0', quickActionPillTriggerClassName(value === mode)),
    }) as const;
  return (
    <View className="flex-row">
      <Button {...propsOf('list')} part="first" aria-label="عرض القائمة">
        <View className="rtl:-scale-x-100">
          <ButtonIcon as={List} />
        </View>
      </Button>
      <Button {...propsOf('calendar')} part="last" aria-label="عرض التقويم">
        <ButtonIcon as={CalendarDays} />
      </Button>
    </View>
  );
}
