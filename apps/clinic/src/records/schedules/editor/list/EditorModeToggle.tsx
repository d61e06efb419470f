/*
 * Offers two ways to show a week. The mode is owned by the caller: nothing is stored here, and a
 * press only reports the new value through `onChange`.
 */
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import List from 'lucide-react-native/icons/list';
import { View } from 'react-native';
import { ButtonIcon } from '#/components/Button';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';

export type EditorMode = 'list' | 'calendar';

/**
 * Mirrored from right to left, so that the bullets stand where the lines begin. The calendar icon
 * is used as it is.
 */
const listIcon = (
  <View className="rtl:-scale-x-100">
    <ButtonIcon as={List} />
  </View>
);
const MODES = [
  { value: 'list', label: 'عرض القائمة', icon: listIcon },
  { value: 'calendar', label: 'عرض التقويم', icon: <ButtonIcon as={CalendarDays} /> },
] as const;

type Props = { mode: EditorMode; onChange: (mode: EditorMode) => void };

/** A week as a list of its days, or as a calendar. */
export const EditorModeToggle = ({ mode, onChange }: Props) => (
  <QuickActionPillSegmentedToggle
    accessibilityLabel="طريقة العرض"
    options={MODES}
    value={mode}
    onChange={onChange}
    size="md"
    testID="org-schedule-mode"
  />
);
