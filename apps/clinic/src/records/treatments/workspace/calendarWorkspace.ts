import { observable } from '@legendapp/state';

/** The key of the mini app that shows patients beside the calendar. */
export const PATIENTS_MINI_APP_KEY = 'patients';

type Workspace = {
  focusedPatientId: string | null;
  /** A treatment of that patient, shown instead of the patient. */
  focusedTreatmentId: string | null;
  /** The appointment that the calendar scrolls to, and its date. */
  focusedAppointmentId: string | null;
  focusedDate: Date | null;
};

const NOTHING: Workspace = {
  focusedPatientId: null,
  focusedTreatmentId: null,
  focusedAppointmentId: null,
  focusedDate: null,
};

/** What the calendar and the patients mini app beside it currently focus on. */
export const calendarWorkspace$ = observable<Workspace>({ ...NOTHING });

/** Whether the calendar is the page that is shown, with or without a patient beside it. */
export const isCalendarInFront$ = observable(false);

export const focusPatient = (patientId: string | null) => {
  const isSame = calendarWorkspace$.focusedPatientId.peek() === patientId;
  calendarWorkspace$.assign({ focusedPatientId: patientId, ...(!isSame && { focusedTreatmentId: null }) });
};

/** Shows a treatment, by default of the focused patient; null returns to the patient. */
export const focusTreatment = (treatmentId: string | null, patientId?: string | null) =>
  calendarWorkspace$.assign({
    focusedTreatmentId: treatmentId,
    ...(treatmentId && patientId && { focusedPatientId: patientId }),
  });

export const revealAppointment = (appointmentId: string, date?: Date) =>
  calendarWorkspace$.assign({ focusedAppointmentId: appointmentId, ...(date && { focusedDate: date }) });

export const clearWorkspaceFocus = () => calendarWorkspace$.set({ ...NOTHING });
