/*
 * Shows the form's error, the save button and, for a stored appointment, the status menu. What the
 * menu allows depends on the doctor chosen in the form and on the member who is looking, so this
 * must be rendered inside the form.
 */
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { FormButtons } from '#/components/forms/FormButtons';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useIsPatientArchived } from '#/records/patients/archive/ArchivedPatientScope';
import { appointmentAbilityFor } from '../appointmentAbilities';
import type { AppointmentStatus } from '../appointmentStatus';
import { AppointmentStatusMenuButton } from '../status/AppointmentStatusMenuButton';

type Props = {
  /** Called after a successful save. */
  onClose?: () => void;
  /** Deletes a stored appointment; needs `appointmentId`. */
  onDelete?: () => void;
  appointmentId?: string;
  /**
   * Only undefined falls back to 'scheduled', so callers must turn a null status into undefined
   * first.
   */
  currentStatus?: AppointmentStatus;
  startsAt?: string | null;
  endsAt?: string | null;
  /** The member may only look at it. */
  isReadOnly?: boolean;
};

/** The footer of the appointment's form: the status menu of a stored appointment, and the save button. */
export function AppointmentRecordFormFooter({
  onClose,
  onDelete,
  appointmentId,
  currentStatus = 'scheduled',
  startsAt,
  endsAt,
  isReadOnly = false,
}: Props) {
  // `AppointmentRecordFormLayer` passes no `onClose` here; it gives its closing to the save
  // handler instead.
  const submit = useSubmitProps(onClose);
  // This is the form's current value, not the stored one: after another doctor is picked, the
  // menu's abilities are worked out for that doctor, even before saving.
  const doctorId = useFormValue<string>('assigned_organization_member_id');
  const viewerId = usePermissionChecker()?.memberId;
  // Together with `onDelete`, this hides the save button for a stored appointment of an archived
  // patient, while the status menu stays.
  const isArchived = useIsPatientArchived();
  // Stands in for a missing start or end; if both are missing, the menu gets the same moment
  // twice.
  const now = new Date().toISOString();
  return (
    <View className="w-full gap-2">
      <FormError />
      <FormButtons
        className="min-h-11"
        save={
          !isReadOnly &&
          !(isArchived && onDelete) && (
            <Button className="min-w-28" testID="form-save" {...submit}>
              <ButtonText>حفظ</ButtonText>
            </Button>
          )
        }
      >
        {appointmentId && onDelete && (
          <AppointmentStatusMenuButton
            appointmentId={appointmentId}
            currentStatus={currentStatus}
            startsAt={startsAt ?? now}
            endsAt={endsAt ?? now}
            cancelOrRestoreAbility={appointmentAbilityFor('cancel_or_restore', doctorId, viewerId)}
            deleteAbility={appointmentAbilityFor('delete', doctorId, viewerId)}
            onDelete={onDelete}
          />
        )}
      </FormButtons>
    </View>
  );
}
