/*
 * Sets the shared calendar focus first and then opens the sidebar on the patients mini app, so the
 * sidebar finds its patient or treatment already chosen.
 */
import { openMiniAppSidebar } from '#/components/miniApps/miniAppSidebar';
import { calendarWorkspace$, focusTreatment, PATIENTS_MINI_APP_KEY, revealAppointment } from './calendarWorkspace';

/** Shows a patient, and none of their treatments, in the mini app. */
export const openPatientInMiniApp = (patientId: string) => {
  calendarWorkspace$.assign({ focusedPatientId: patientId, focusedTreatmentId: null });
  openMiniAppSidebar(PATIENTS_MINI_APP_KEY);
};

export const openTreatmentInMiniApp = (treatmentId: string | null, patientId?: string | null) => {
  focusTreatment(treatmentId, patientId);
  openMiniAppSidebar(PATIENTS_MINI_APP_KEY);
};

/**
 * Passes no date, so a date focused earlier stays as it is.
 */
export const revealPatientForAppointment = (patientId: string, appointmentId: string) => {
  revealAppointment(appointmentId);
  openPatientInMiniApp(patientId);
};
