import { observable } from '@legendapp/state';

type Workspace = {
  focusedPatientId: string | null;
  /** Of that patient; shown in the patient's place. */
  focusedTreatmentId: string | null;
};

/** What the calendar and the patients beside it are looking at together. */
export const calendarWorkspace$ = observable<Workspace>({ focusedPatientId: null, focusedTreatmentId: null });

export const focusPatient = (patientId: string | null) =>
  calendarWorkspace$.set(({ focusedPatientId, focusedTreatmentId }) => ({
    focusedPatientId: patientId,
    focusedTreatmentId: patientId === focusedPatientId ? focusedTreatmentId : null,
  }));

export const focusTreatment = (treatmentId: string | null) => calendarWorkspace$.focusedTreatmentId.set(treatmentId);
