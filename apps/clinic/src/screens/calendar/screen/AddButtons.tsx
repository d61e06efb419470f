import { useValue } from '@legendapp/state/react';
import Ban from 'lucide-react-native/icons/ban';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ListTodo from 'lucide-react-native/icons/list-todo';
import Plus from 'lucide-react-native/icons/plus';
import { type Ref, useCallback } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../../components/Button';
import { MultipleFab } from '../../../components/floating/MultipleFab';
import { ResponsiveMenu } from '../../../components/layers/ResponsiveMenu';
import { ProtectedButton } from '../../../components/permissions/ProtectedButton';
import { useMenuItemProtectProps } from '../../../components/permissions/useMenuItemProtectProps';
import { useIsAtLeast, useIsMobile, useIsTouch } from '../../../components/viewport';
import { ADD_APPOINTMENTS } from '../../../records/appointments/appointmentAbilities';
import { BLOCKED_BLOCK_LABEL } from '../../../records/appointments/block/calendarItem';
import { TASKS_ADD_ANY_ABILITY } from '../../../records/tasks/tasksPermissions';
import { blockedTimePrefillForView } from '../blockedTime/blockedTimeValues';
import { openAppointmentForm, openBlockedTimeForm, openTaskForm } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';

const ADD_APPOINTMENT = 'إضافة موعد';
const ADD_TASK = 'إضافة مهمة';

const addAppointment = () => openAppointmentForm({});
const addTask = () => openTaskForm(null);

type Props = {
  /** The first of the shown days: time without appointments begins there. */
  startDate: Date;
  ref: Ref<View>;
};

/** Adds what a calendar holds. */
export function AddButtons({ startDate, ref }: Props) {
  const addBlockedTime = useCallback(
    () => openBlockedTimeForm(null, blockedTimePrefillForView(startDate)),
    [startDate],
  );
  const isTouch = useIsTouch();
  // The header of a narrow window has no room for them.
  const isMobile = useIsMobile();
  return isTouch || isMobile ? (
    <FloatingButtons ref={ref} addBlockedTime={addBlockedTime} />
  ) : (
    <JoinedButtons ref={ref} addBlockedTime={addBlockedTime} />
  );
}

type ButtonsProps = Pick<Props, 'ref'> & { addBlockedTime: () => void };

function JoinedButtons({ ref, addBlockedTime }: ButtonsProps) {
  const hasRoom = useIsAtLeast('lg');
  const task = useMenuItemProtectProps({ ability: TASKS_ADD_ANY_ABILITY });
  const blocked = useMenuItemProtectProps({ ability: ADD_APPOINTMENTS });
  return (
    <View className="flex-row">
      <ProtectedButton
        ref={ref}
        ability={ADD_APPOINTMENTS}
        part="first"
        size="sm"
        aria-label={ADD_APPOINTMENT}
        onPress={addAppointment}
        testID="add-appointment-button"
      >
        <ButtonIcon as={Plus} />
        {hasRoom && <ButtonText>{ADD_APPOINTMENT}</ButtonText>}
      </ProtectedButton>
      <ResponsiveMenu
        placement="bottom"
        offset={5}
        trigger={(trigger) => (
          <Button
            {...trigger}
            isDisabled={task.isDisabled && blocked.isDisabled}
            part="last"
            size="sm"
            aria-label="المزيد من الخيارات"
            className="px-2.5"
            testID="add-more-button"
          >
            <ButtonIcon as={ChevronDown} />
          </Button>
        )}
      >
        {({ Item, Icon, Label }) => (
          <>
            <Item key="add-task" isDisabled={task.isDisabled} onPress={addTask} testID="add-task">
              <Icon as={ListTodo} />
              <Label>{ADD_TASK}</Label>
            </Item>
            <Item key="add-blocked" isDisabled={blocked.isDisabled} onPress={addBlockedTime} testID="add-blocked">
              <Icon as={Ban} />
              <Label>{BLOCKED_BLOCK_LABEL}</Label>
            </Item>
          </>
        )}
      </ResponsiveMenu>
    </View>
  );
}

function FloatingButtons({ ref, addBlockedTime }: ButtonsProps) {
  const { canAddAppointments, canAddTasks, canAddBlockedTimes } = useValue(calendarRights$);
  const [primary, ...others] = [
    canAddAppointments && {
      ref,
      icon: Plus,
      label: ADD_APPOINTMENT,
      onPress: addAppointment,
      testID: 'add-appointment-button',
    },
    canAddTasks && { icon: ListTodo, label: ADD_TASK, onPress: addTask, testID: 'add-task' },
    canAddBlockedTimes && { icon: Ban, label: BLOCKED_BLOCK_LABEL, onPress: addBlockedTime, testID: 'add-blocked' },
  ].filter((button) => button !== false);
  const place = { placement: 'bottom left', size: 'md' } as const;
  if (!primary) return null;
  const [secondary1, secondary2] = others.map((button) => ({ ...button, placement: place.placement }));
  return <MultipleFab screenKey="appointments" primary={{ ...primary, ...place }} {...{ secondary1, secondary2 }} />;
}
