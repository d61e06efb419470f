/*
 * Shows the status on a button and lets its menu change it before the database has answered. The
 * local state pairs the shown status with the `currentStatus` it was based on, so a newly arrived
 * prop replaces the choice and a failed write takes it back. The actions check rights against the
 * stored appointment, while the two abilities given as props decide how the items look.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import type { AppointmentStatus } from '../appointmentStatus';
import { APPOINTMENT_STATUS_LOOKS, type AppointmentStatusLook } from '../appointmentStatusLooks';
import { AppointmentStatusItems } from './AppointmentStatusItems';
import { DeleteAppointmentItem } from './DeleteAppointmentItem';
import { useAppointmentActions } from './useAppointmentActions';

type Props = {
  appointmentId: string;
  currentStatus: AppointmentStatus;
  startsAt: string;
  endsAt: string;
  /** The membership of whoever changes it. */
  changedByMemberId?: string | null;
  cancelOrRestoreAbility: Ability;
  /**
   * Governs only how the item appears; on a press, `isAllowed` checks the stored doctor before
   * `onDelete` runs.
   */
  deleteAbility: Ability;
  /** Deletes the appointment, after asking for confirmation. */
  onDelete?: () => void;
};

/** Shows an appointment's status, and opens a menu that changes it, or cancels, restores or deletes the appointment. */
export function AppointmentStatusMenuButton({
  appointmentId,
  currentStatus,
  startsAt,
  endsAt,
  changedByMemberId,
  cancelOrRestoreAbility,
  deleteAbility,
  onDelete,
}: Props) {
  const { isAllowed, changeStatus, askToCancel } = useAppointmentActions({ appointmentId, changedByMemberId });
  // Optimistic: the chosen status shows until the stored one has arrived.
  const [{ status, stored }, setShown] = useState({ status: currentStatus, stored: currentStatus });
  // Setting state while rendering makes React render again at once, before the old status is
  // painted. After choosing 'completed' on 'scheduled', the state is completed/scheduled; when the
  // prop turns 'completed', both become 'completed' and the condition no longer holds, which ends
  // the repetition.
  if (stored !== currentStatus) setShown({ status: currentStatus, stored: currentStatus });

  // Compares with the shown status rather than the prop, so pressing the same item twice while the
  // first write is pending doesn't write again.
  const change = async (next: AppointmentStatus) => {
    if (next === status) return;
    setShown((shown) => ({ ...shown, status: next }));
    const isStored = await changeStatus(status, next);
    // Only the choice that failed is taken back. If 'completed' fails after 'no_show' was chosen,
    // the shown status is no longer `next` and 'no_show' stays.
    if (!isStored) setShown((shown) => (shown.status === next ? { ...shown, status } : shown));
  };
  // Label, icon and colours follow the shown status, so they change together with the choice.
  const { label, icon, button }: AppointmentStatusLook = APPOINTMENT_STATUS_LOOKS[status];
  return (
    <ResponsiveMenu
      label="حالة الموعد"
      placement="bottom right"
      offset={5}
      trigger={(trigger, { isOpen }) => (
        <Button
          variant="outline"
          className={button.box}
          aria-label={`حالة الموعد: ${label}`}
          testID="appointment-status-menu-trigger"
          {...trigger}
        >
          <ButtonIcon as={icon} className={button.icon} />
          <ButtonText className={button.text}>{label}</ButtonText>
          <ButtonIcon as={isOpen ? ChevronUp : ChevronDown} className={button.icon} />
        </Button>
      )}
    >
      <AppointmentStatusItems
        status={status}
        appointment={{ starts_at: startsAt, ends_at: endsAt }}
        cancelOrRestoreAbility={cancelOrRestoreAbility}
        onChange={(next) => void change(next)}
        onCancel={() => void askToCancel(() => void change('cancelled'))}
      >
        <DeleteAppointmentItem
          ability={deleteAbility}
          onPress={async () => (await isAllowed('delete')) && onDelete?.()}
        />
      </AppointmentStatusItems>
    </ResponsiveMenu>
  );
}
