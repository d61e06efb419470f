import { useSystemStatus } from '#/library/data/liveQueries';
import { HIDDEN_PATIENT_LABEL } from './calendarItem';

/** Stands for a name that the device doesn't have: one that is still on its way is not hidden. */
export const useNamelessPatientLabel = () =>
  useSystemStatus().isFirstSyncCompleted ? HIDDEN_PATIENT_LABEL : 'لم يصل الاسم بعد';
