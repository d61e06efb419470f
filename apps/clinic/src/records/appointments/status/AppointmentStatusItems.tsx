/*
 * Renders the part of an appointment's menu that depends on its status: the statuses to choose
 * from, or restoring if it is cancelled, then cancelling, then the caller's own items. Rights and
 * the archived state of the patient decide what is shown or disabled. Nothing is stored here;
 * presses go to `onChange` and `onCancel`, whose owners check, ask and write.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import CalendarSync from 'lucide-react-native/icons/calendar-sync';
import type { ReactNode } from 'react';
import { menuParts } from '#/components/layers/MenuParts';
import { useMenuItemProtectProps } from '#/components/permissions/useMenuItemProtectProps';
import { useCan } from '#/library/permissions/useCan';
import { useIsPatientArchived } from '#/records/patients/archive/ArchivedPatientScope';
import {
  type AppointmentStatus,
  type AppointmentWindow,
  CANCEL_APPOINTMENT_LABEL,
  getLifecycleMenuStatuses,
} from '../appointmentStatus';
import { APPOINTMENT_STATUS_LOOKS } from '../appointmentStatusLooks';

const { Item, Label, Icon, Separator } = menuParts;
const RESTORE_LABEL = 'استعادة الموعد';

type Props = {
  status: AppointmentStatus;
  appointment: AppointmentWindow;
  /** The right that cancelling and restoring need. */
  cancelOrRestoreAbility: Ability;
  /**
   * Also called for the current status, whose item stays enabled even without the right to edit,
   * so the receiver has to ignore an unchanged value.
   */
  onChange: (status: AppointmentStatus) => void;
  /**
   * Kept apart from `onChange` so that the caller can ask for confirmation first.
   */
  onCancel: () => void;
  /** Items that follow the one for cancelling. */
  children?: ReactNode;
};

/** The items that change an appointment's status, for all of its menus. */
export function AppointmentStatusItems({
  status,
  appointment,
  cancelOrRestoreAbility,
  onChange,
  onCancel,
  children,
}: Props) {
  const isArchived = useIsPatientArchived();
  // Choosing a status needs the right to edit, not the one to cancel; spreading keeps the rest of
  // the ability, and with it whose appointment it is.
  const canEdit = useCan({ ...cancelOrRestoreAbility, action: 'edit' } as Ability).ok;
  const { isDisabled, isHidden } = useMenuItemProtectProps({ ability: cancelOrRestoreAbility });
  const isCancelled = status === 'cancelled';
  // The archived state is left out on purpose of the rule: an archived patient's appointment can
  // still be cancelled, though its status can't be changed or restored. With no items above it,
  // cancelling then needs no separator.
  const canCancel = !isCancelled && !isHidden;
  return (
    <>
      {!isArchived &&
        !isCancelled &&
        getLifecycleMenuStatuses(appointment, status, new Date()).map((option) => (
          <Item
            key={option}
            textValue={APPOINTMENT_STATUS_LOOKS[option].label}
            isChecked={option === status}
            isDisabled={!canEdit && option !== status}
            onPress={() => onChange(option)}
            testID={option}
          >
            <Label>{APPOINTMENT_STATUS_LOOKS[option].label}</Label>
          </Item>
        ))}
      {!isArchived && isCancelled && !isHidden && (
        <Item
          textValue={RESTORE_LABEL}
          isDisabled={isDisabled}
          onPress={() => onChange('scheduled')}
          testID="restore-appointment"
        >
          <Icon as={CalendarSync} />
          <Label>{RESTORE_LABEL}</Label>
        </Item>
      )}
      {!isArchived && (canCancel || children) && <Separator />}
      {canCancel && (
        <Item
          textValue={CANCEL_APPOINTMENT_LABEL}
          isDisabled={isDisabled}
          isDestructive={!isDisabled}
          onPress={onCancel}
          testID="cancel-appointment"
        >
          <Icon as={APPOINTMENT_STATUS_LOOKS.cancelled.icon} />
          <Label>{CANCEL_APPOINTMENT_LABEL}</Label>
        </Item>
      )}
      {children}
    </>
  );
}
