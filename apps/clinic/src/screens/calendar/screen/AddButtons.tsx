/*
 * Offers the actions that add appointments, tasks and blocked times, in one of two layouts. Where
 * there is a mouse and a wide window, a main button is joined to a menu, and actions that the
 * member may not take are disabled. On touch devices and in narrow windows the buttons float, and
 * such actions are left out. Both layouts build their menus with `menuOf` and open the same forms
 * through `calendarForms`.
 */
import { useValue } from '@legendapp/state/react';
import Ban from 'lucide-react-native/icons/ban';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import ListTodo from 'lucide-react-native/icons/list-todo';
import Plus from 'lucide-react-native/icons/plus';
import { type Ref, useCallback, useMemo } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { MultipleFab } from '#/components/floating/MultipleFab';
import type { IconComponent } from '#/components/Icon';
import type { MenuChildren } from '#/components/layers/MenuParts';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { useMenuItemProtectProps } from '#/components/permissions/useMenuItemProtectProps';
import { useIsAtLeast, useIsMobile, useIsTouch } from '#/components/viewport';
import { ADD_APPOINTMENTS } from '#/records/appointments/appointmentAbilities';
import { BLOCKED_BLOCK_LABEL } from '#/records/appointments/block/calendarItem';
import { TASKS_ADD_ANY_ABILITY } from '#/records/tasks/tasksPermissions';
import { blockedTimePrefillForView } from '../blockedTime/blockedTimeValues';
import { openAppointmentForm, openBlockedTimeForm, openTaskForm } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';

const ADD_APPOINTMENT = 'إضافة موعد';
const ADD_TASK = { icon: ListTodo, label: 'إضافة مهمة', testID: 'add-task' };
const ADD_BLOCKED_TIME = { icon: Ban, label: BLOCKED_BLOCK_LABEL, testID: 'add-blocked' };
const MORE = { label: 'المزيد من الخيارات', testID: 'add-more-button' };

/**
 * The wrapper keeps the press event from reaching the form as its values. As constants of the
 * module, this and `addTask` also needn't be listed as dependencies of hooks.
 */
const addAppointment = () => openAppointmentForm({});
const addTask = () => openTaskForm(null);

/**
 * `testID` also serves as the React key in a menu, so it must differ between the actions of one
 * menu.
 */
type Action = { icon: IconComponent; label: string; testID: string; isDisabled?: boolean; onPress: () => void };

/**
 * Takes the actions first and the menu's parts later, because the menu passes in the components
 * that its items are drawn with. What remains of an action after its icon, label and `testID`,
 * namely `onPress` and `isDisabled`, goes to the item as props.
 */
const menuOf =
  (actions: readonly Action[]): MenuChildren =>
  ({ Item, Icon, Label }) =>
    actions.map(({ icon, label, testID, ...action }) => (
      <Item key={testID} testID={testID} {...action}>
        <Icon as={icon} />
        <Label>{label}</Label>
      </Item>
    ));

type Props = {
  /** The first shown day, on which a new blocked time begins. */
  startDate: Date;
  /**
   * Goes to the button that adds appointments in both layouts. Floating buttons without that one
   * leave it unset.
   */
  ref: Ref<View>;
};

/** The buttons that add appointments, tasks and blocked times. */
export function AddButtons({ startDate, ref }: Props) {
  // It keeps its identity until `startDate` changes, so that the memoized menu of the floating
  // buttons isn't rebuilt on each render.
  const addBlockedTime = useCallback(
    () => openBlockedTimeForm(null, blockedTimePrefillForView(startDate), true),
    [startDate],
  );
  const isTouch = useIsTouch();
  // A narrow window has no room for the buttons in its header.
  const isMobile = useIsMobile();
  return isTouch || isMobile ? (
    <FloatingButtons ref={ref} addBlockedTime={addBlockedTime} />
  ) : (
    <JoinedButtons ref={ref} addBlockedTime={addBlockedTime} />
  );
}

type ButtonsProps = Pick<Props, 'ref'> & { addBlockedTime: () => void };

/**
 * The main button and the item for blocked times ask for the same ability, so they are disabled
 * together. The menu's trigger is disabled only if both items are, since one usable item is reason
 * enough to open it.
 */
function JoinedButtons({ ref, addBlockedTime }: ButtonsProps) {
  // Below this width the main button shows only its icon. Its `aria-label` names it in either
  // case.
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
            aria-label={MORE.label}
            className="px-2.5"
            testID={MORE.testID}
          >
            <ButtonIcon as={ChevronDown} />
          </Button>
        )}
      >
        {menuOf([
          { ...ADD_TASK, isDisabled: task.isDisabled, onPress: addTask },
          { ...ADD_BLOCKED_TIME, isDisabled: blocked.isDisabled, onPress: addBlockedTime },
        ])}
      </ResponsiveMenu>
    </View>
  );
}

/** The colour of floating buttons for less frequent actions. */
const RARER = 'bg-secondary-600 active:bg-secondary-700';

/** Appointments, which are added most, have a floating button of their own; a second one has a menu of the rest. */
function FloatingButtons({ ref, addBlockedTime }: ButtonsProps) {
  // Rights are read as plain booleans here, because a missing right removes a button instead of
  // disabling it.
  const { canAddAppointments, canAddTasks, canAddBlockedTimes } = useValue(calendarRights$);
  // Yields a button with a menu, a button for a single action, or undefined. With both rights,
  // `others` has one entry and the menu gets both actions. With tasks alone, `others` is empty and
  // the task becomes the button itself, which saves a press. With neither right, `only` is
  // undefined.
  const more = useMemo(() => {
    const task = canAddTasks && { ...ADD_TASK, onPress: addTask };
    const blocked = canAddBlockedTimes && { ...ADD_BLOCKED_TIME, onPress: addBlockedTime };
    // A right that is missing leaves `false` in the list, which must go before the actions are
    // counted.
    const actions = [task, blocked].filter((action) => action !== false);
    const [only, ...others] = actions;
    return others.length > 0 ? { ...MORE, icon: Ellipsis, menu: menuOf(actions) } : only;
  }, [canAddTasks, canAddBlockedTimes, addBlockedTime]);
  const placement = 'bottom left';
  const appointment = canAddAppointments && {
    ref,
    icon: Plus,
    label: ADD_APPOINTMENT,
    onPress: addAppointment,
    testID: 'add-appointment-button',
  };
  // Without the right to add appointments, the button for the rest moves up to the first place.
  // `secondary1` stays empty then, or the same button would appear twice.
  const primary = appointment || more;
  // A member who may add nothing gets no floating button at all.
  if (!primary) return null;
  return (
    <MultipleFab
      screenKey="appointments"
      primary={{ ...primary, placement }}
      secondary1={appointment && more ? { ...more, placement, className: RARER } : undefined}
    />
  );
}
