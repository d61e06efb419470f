/*
 * Offers the kinds of all-day item that the user's rights allow for one day column. The rights are
 * observed, so the choice changes as they do: with none the component renders nothing, with one
 * its button opens that form directly, and with both it opens a menu. Either way a press runs
 * onDone first and then opens the form, prefilled with the column's day.
 */
import { useValue } from '@legendapp/state/react';
import { endOfDay } from 'date-fns';
import Ban from 'lucide-react-native/icons/ban';
import ListTodo from 'lucide-react-native/icons/list-todo';
import type { ViewStyle } from 'react-native';
import { useDayAxis } from '#/components/calendar/calendarContext';
import { CalendarAddButton } from '#/components/calendar/cells/CalendarAddButton';
import { menuParts } from '#/components/layers/MenuParts';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { BLOCKED_BLOCK_LABEL } from '#/records/appointments/block/calendarItem';
import { openBlockedTimeForm, openTaskForm } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';

type Props = {
  column: number;
  /** Whether the button shows its label. */
  expanded?: boolean;
  /** Called before a form opens. */
  onDone?: () => void;
  className?: string;
  style?: ViewStyle;
  testID?: string;
};

const { Item, Icon, Label } = menuParts;

/** Adds an all-day item. Where the user may add several kinds, a menu asks which. */
export function AddToDay({ column, expanded, onDone, ...look }: Props) {
  const { canAddTasks, canAddBlockedTimes } = useValue(calendarRights$);
  const day = useDayAxis().dateForColumn(column);
  const startsAt = day.toISOString();
  const options = [
    canAddTasks && {
      key: 'task',
      label: 'إضافة مهمة',
      icon: ListTodo,
      // The null means that no existing task is edited, and true makes the new one last all day.
      open: () => openTaskForm(null, startsAt, true),
    },
    canAddBlockedTimes && {
      key: 'blocked',
      label: BLOCKED_BLOCK_LABEL,
      icon: Ban,
      open: () => openBlockedTimeForm(null, { startsAt, endsAt: endOfDay(day).toISOString() }, true),
    },
  ].filter((option) => option !== false);
  // Builds a press handler for one form. Since onDone comes first, the list of a day's items is
  // told to close before the form opens over it.
  const choose = (open: () => void) => () => {
    onDone?.();
    open();
  };
  // The refused kinds are already filtered out, so a second entry exists just when both rights are
  // held.
  const [only, another] = options;
  if (!only) return null;
  if (!another)
    return <CalendarAddButton {...look} expanded={expanded} label={only.label} onPress={choose(only.open)} />;
  return (
    <ResponsiveMenu
      label="إضافة لهذا اليوم"
      placement="bottom"
      trigger={(trigger) => <CalendarAddButton {...look} {...trigger} expanded={expanded} label="إضافة" />}
    >
      {options.map(({ key, label, icon, open }) => (
        <Item key={key} textValue={label} onPress={choose(open)} testID={`all-day-add-${key}-c${column}`}>
          <Icon as={icon} />
          <Label>{label}</Label>
        </Item>
      ))}
    </ResponsiveMenu>
  );
}
