import { openOwnStore } from '#/library/storage/persisted';
import { userSetting$ } from '#/library/storage/userSetting';
import {
  defaultParams,
  type PatientFilterParams,
  sanitizePersistedParams,
} from '#/records/patients/list/patientFilters';

type KeptFilters = PatientFilterParams & {
  /** The clinic whose doctors and labels the filters name. */
  clinicId: string | null;
};

/** Each user's last filters, which all clinics of the user share. */
export const patientListFilters$ = userSetting$<KeptFilters>(
  'patients.listFilters.v1',
  { ...defaultParams(), clinicId: null },
  openOwnStore,
);

/** The filters for a clinic: without doctors and labels of another one, which would leave its list empty. */
export const forClinic = (clinicId: string, params: PatientFilterParams): PatientFilterParams =>
  [null, clinicId].includes(patientListFilters$.clinicId.peek())
    ? params
    : { ...params, assignedToMemberIds: null, labelIds: null };

export const readListFilters = (clinicId: string, stored: unknown = patientListFilters$.peek()) =>
  forClinic(clinicId, sanitizePersistedParams(stored));

export const rememberListFilters = (clinicId: string, params: PatientFilterParams) =>
  patientListFilters$.set({ ...params, clinicId });
