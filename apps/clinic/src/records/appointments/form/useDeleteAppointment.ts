/*
 * Returns a function that deletes one appointment by its id: it asks for confirmation, deletes,
 * then tracks the event and calls `onDeleted`. A refusal ends it silently and a failed delete ends
 * in a log entry and an alert; in neither case is `onDeleted` called, so the form stays as it is.
 */
import { showAlert } from '#/device/alert';
import { confirmAsync } from '#/library/confirmAsync';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { useTracking } from '#/library/tracking/useTracking';
import { readAppointmentPatient } from '../readAppointmentPatient';
import { deleteAppointment } from '../writes/deleteAppointment';
import { logger } from './logger';

const DELETE_APPOINTMENT = 'حذف الموعد';

/** Asks first; the form closes once the appointment is gone. */
export const useDeleteAppointment = (onDeleted: () => void) => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  return async (appointmentId: string) => {
    const isAgreed = await confirmAsync({
      title: DELETE_APPOINTMENT,
      about: await readAppointmentPatient(db, appointmentId),
      message: 'لا يمكن استعادة هذا الموعد بعد حذفه.',
      confirmLabel: DELETE_APPOINTMENT,
      isDestructive: true,
    });
    if (!isAgreed) return;
    try {
      await deleteAppointment(db, appointmentId);
    } catch (error) {
      logger.error('An appointment was not deleted', error);
      showAlert('لم يُحذف الموعد', explainFailure(error, 'تعذّر حذف الموعد'));
      return;
    }
    // Reached only once the delete has succeeded, so a refused or failed attempt isn't tracked.
    trackEvent('appointment:deleted', { appointmentId });
    onDeleted();
  };
};
