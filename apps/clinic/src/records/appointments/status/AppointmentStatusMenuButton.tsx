import type { Ability } from '@quorvelane/domain/permissions';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '../../../components/Button';
import { ResponsiveMenu } from '../../../components/layers/ResponsiveMenu';
import { APPOINTMENT_STATUS_LABELS, type AppointmentStatus } from '../appointmentStatus';
import { AppointmentStatusItems } from './AppointmentStatusItems';
import { DeleteAppointmentItem } from './DeleteAppointmentItem';
import { STATUS_ICON } from './statusIcons';
import { useAppointmentActions } from './useAppointmentActions';

const looks: Record<AppointmentStatus, { box?: string; text?: string; icon?: string }> = {
  scheduled: {},
  checked_in: { box: 'border-info-200 bg-info-100', text: 'text-info-800', icon: 'text-info-700' },
  completed: { box: 'border-success-200 bg-success-100', text: 'text-success-800', icon: 'text-success-700' },
  no_show: { box: 'border-error-200 bg-error-100', text: 'text-error-800', icon: 'text-error-700' },
  cancelled: {
    box: 'border-outline-200 bg-background-100',
    text: 'text-typography-500',
    icon: 'text-typography-500',
  },
};

type Props = {
  appointmentId: string;
  currentStatus: AppointmentStatus;
  startsAt: string;
  endsAt: string;
  /** The membership of whoever changes it. */
  changedByMemberId?: string | null;
  cancelOrRestoreAbility: Ability;
  deleteAbility: Ability;
  /** Asks first. */
  onDelete?: () => void;
};

/** What became of an appointment, and the way to say what did; to cancel, restore and delete it. */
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
  // What is chosen shows at once, until it is stored and comes back as the current status.
  const [{ status, given }, setShown] = useState({ status: currentStatus, given: currentStatus });
  if (given !== currentStatus) setShown({ status: currentStatus, given: currentStatus });

  const change = async (next: AppointmentStatus) => {
    if (next === status) return;
    setShown((shown) => ({ ...shown, status: next }));
    const isStored = await changeStatus(status, next);
    if (!isStored) setShown((shown) => (shown.status === next ? { ...shown, status } : shown));
  };
  const { box, text, icon } = looks[status];
  return (
    <ResponsiveMenu
      label="حالة الموعد"
      placement="bottom right"
      offset={5}
      trigger={(trigger, { isOpen }) => (
        <Button
          variant="outline"
          className={box}
          aria-label={`حالة الموعد: ${APPOINTMENT_STATUS_LABELS[status]}`}
          testID="appointment-status-menu-trigger"
          {...trigger}
        >
          <ButtonIcon as={STATUS_ICON[status]} className={icon} />
          <ButtonText className={text}>{APPOINTMENT_STATUS_LABELS[status]}</ButtonText>
          <ButtonIcon as={isOpen ? ChevronUp : ChevronDown} className={icon} />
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
