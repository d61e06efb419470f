import { userSetting$ } from '../../../library/storage/userSetting';
import { defaultParams, type PatientFilterParams, sanitizePersistedParams } from './patientFilters';

/** The filters as each user last left them, in whatever clinic. */
export const patientListFilters$ = userSetting$<PatientFilterParams>('patients.listFilters.v1', defaultParams());

/** The clinic whose doctors and labels they name. */
const clinicOfFilters$ = userSetting$<string | null>('patients.listFiltersClinic.v1', null);

/** Filters as they make sense in a clinic: the doctors and labels of another one would leave its list empty. */
export const forClinic = (clinicId: string, params: PatientFilterParams): PatientFilterParams =>
  [null, clinicId].includes(clinicOfFilters$.peek())
    ? params
    : { ...params, assignedToMemberIds: null, labelIds: null };

export const readListFilters = (clinicId: string, stored: unknown = patientListFilters$.peek()) =>
  forClinic(clinicId, sanitizePersistedParams(stored));

export const rememberListFilters = (clinicId: string, params: PatientFilterParams) => {
  clinicOfFilters$.set(clinicId);
  patientListFilters$.set(params);
};
