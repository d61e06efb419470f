import { useSystemStatus } from '#/library/data/liveQueries';
import { HIDDEN_PATIENT_LABEL } from './calendarItem';

/** Replaces a patient's name that the device doesn't have: hidden, or not yet downloaded. */
export const useNamelessPatientLabel = () =>
  useSystemStatus().isFirstSyncCompleted ? HIDDEN_PATIENT_LABEL : 'لم يصل الاسم بعد';
