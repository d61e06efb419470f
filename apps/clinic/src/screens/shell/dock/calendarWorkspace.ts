import { observable } from '@legendapp/state';

/** What the calendar and the patients beside it are looking at together. */
export const calendarWorkspace$ = observable<{ focusedPatientId: string | null }>({ focusedPatientId: null });

export const focusPatient = (patientId: string | null) => calendarWorkspace$.focusedPatientId.set(patientId);
