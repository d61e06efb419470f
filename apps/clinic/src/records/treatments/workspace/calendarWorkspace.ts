import { observable } from '@legendapp/state';

/** The small tool that shows the patients beside the calendar. */
export const PATIENTS_MINI_APP_KEY = 'patients';

type Workspace = {
  focusedPatientId: string | null;
  /** Of that patient; shown in the patient's place. */
  focusedTreatmentId: string | null;
  /** What the calendar is to bring into sight, and on which day that is. */
  focusedAppointmentId: string | null;
  focusedDate: Date | null;
};

const NOTHING: Workspace = {
  focusedPatientId: null,
  focusedTreatmentId: null,
  focusedAppointmentId: null,
  focusedDate: null,
};

/** What the calendar and the patients beside it are looking at together. */
export const calendarWorkspace$ = observable<Workspace>({ ...NOTHING });

export const focusPatient = (patientId: string | null) => {
  const isSame = calendarWorkspace$.focusedPatientId.peek() === patientId;
  calendarWorkspace$.assign({ focusedPatientId: patientId, ...(!isSame && { focusedTreatmentId: null }) });
};

/** Without a patient it is a treatment of the one who is shown; null leads back to them. */
export const focusTreatment = (treatmentId: string | null, patientId?: string | null) =>
  calendarWorkspace$.assign({
    focusedTreatmentId: treatmentId,
    ...(treatmentId && patientId && { focusedPatientId: patientId }),
  });

export const revealAppointment = (appointmentId: string, date?: Date) =>
  calendarWorkspace$.assign({ focusedAppointmentId: appointmentId, ...(date && { focusedDate: date }) });

export const clearWorkspaceFocus = () => calendarWorkspace$.set({ ...NOTHING });
