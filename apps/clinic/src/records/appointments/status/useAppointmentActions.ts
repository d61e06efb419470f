/*
 * Checks, confirms and writes the changes that the appointment menus ask for. Each action begins
 * with `isAllowed`, which reads the stored doctor and explains a refusal; `changeStatus` then
 * writes, and `askToCancel` opens a confirmation whose callback does the rest. Failures in
 * checking and writing end in `report` and come back as false, so callers test the result instead
 * of catching errors.
 */
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { useProtectedUiCopy } from '#/components/permissions/protectedUiCopy';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { userMessageOf } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useIsPatientArchived } from '#/records/patients/archive/ArchivedPatientScope';
import { appointmentAbilityFor } from '../appointmentAbilities';
import { type AppointmentStatus, CANCEL_APPOINTMENT_LABEL } from '../appointmentStatus';
import { readAppointmentPatient } from '../readAppointmentPatient';
import { submitAppointmentStatusChange } from '../writes/submitAppointmentStatusChange';

const logger = createLogger('AppointmentStatus');

type Options = { appointmentId: string; changedByMemberId?: string | null };

/** The actions of an appointment's menus. They tell the user why one is refused or has failed. */
export const useAppointmentActions = ({ appointmentId, changedByMemberId }: Options) => {
  const { db } = useSystem();
  const checker = useAbilityChecker();
  const viewerId = usePermissionChecker()?.memberId;
  const copy = useProtectedUiCopy();
  const confirmDestructiveAction = useConfirmDestructiveAction();
  // An archived patient's appointments can't be restored.
  const isArchived = useIsPatientArchived();

  // Returns false so that a catch block can log, tell the user and give its answer in one step.
  const report = (error: unknown) => {
    logger.error('An appointment was not changed', error);
    showToast({
      id: 'appointment-not-changed',
      text: userMessageOf(error) ?? 'تعذّر تغيير الموعد. يرجى إعادة المحاولة.',
      tone: 'error',
    });
    return false;
  };

  /** Goes by the stored doctor, since an unsaved form may show another one. */
  const isAllowed = async (action: 'edit' | 'cancel_or_restore' | 'delete'): Promise<boolean> => {
    try {
      const stored = await db
        .selectFrom('patient_appointments')
        .select('assigned_organization_member_id as doctorId')
        .where('id', '=', appointmentId)
        .executeTakeFirst();
      // Without a checker there is no answer, which counts as a refusal with no reasons to list.
      const answer = checker?.check(appointmentAbilityFor(action, stored?.doctorId, viewerId));
      if (answer?.ok) return true;
      copy.alert(answer?.reasons ?? [], 'menu_item');
      return false;
    } catch (error) {
      return report(error);
    }
  };

  /** Returns whether the status was stored. */
  const changeStatus = async (from: AppointmentStatus, to: AppointmentStatus): Promise<boolean> => {
    // Both ends matter: 'scheduled' to 'cancelled' and 'cancelled' to 'scheduled' need the right
    // to cancel or restore, 'scheduled' to 'completed' the one to edit. `from` serves only this
    // choice and isn't passed to the write.
    if (!(await isAllowed([from, to].includes('cancelled') ? 'cancel_or_restore' : 'edit'))) return false;
    try {
      await submitAppointmentStatusChange(db, { appointmentId, toStatus: to, changedByMemberId });
      return true;
    } catch (error) {
      return report(error);
    }
  };

  // Cancels nothing itself: `cancel` runs once the user confirms. The menus pass a callback that
  // ends in `changeStatus`, so the right is checked again then, as it may have changed while the
  // question was open.
  const askToCancel = async (cancel: () => void) => {
    if (!(await isAllowed('cancel_or_restore'))) return;
    confirmDestructiveAction({
      title: CANCEL_APPOINTMENT_LABEL,
      about: await readAppointmentPatient(db, appointmentId),
      message: isArchived ? 'سيتم إلغاء الموعد.' : 'سيتم إلغاء الموعد، ويمكنك استعادته لاحقًا.',
      cancelLabel: 'إبقاء الموعد',
      deletesNothing: true,
      destructiveActionLabel: CANCEL_APPOINTMENT_LABEL,
      onDestructiveActionPress: cancel,
    });
  };

  return { isAllowed, changeStatus, askToCancel };
};
