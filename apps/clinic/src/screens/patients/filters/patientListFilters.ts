import { openOwnStore } from '#/library/storage/persisted';
import { userSetting$ } from '#/library/storage/userSetting';
import {
  defaultParams,
  type PatientFilterParams,
  sanitizePersistedParams,
} from '#/records/patients/list/patientFilters';

type KeptFilters = PatientFilterParams & {
  /** Whose doctors and labels they name. */
  clinicId: string | null;
};

/** The filters as each user last left them, in whatever clinic. */
export const patientListFilters$ = userSetting$<KeptFilters>(
  'patients.listFilters.v1',
  { ...defaultParams(), clinicId: null },
  openOwnStore,
);

/** Filters as they make sense in a clinic: the doctors and labels of another one would leave its list empty. */
export const forClinic = (clinicId: string, params: PatientFilterParams): PatientFilterParams =>
  [null, clinicId].includes(patientListFilters$.clinicId.peek())
    ? params
    : { ...params, assignedToMemberIds: null, labelIds: null };

export const readListFilters = (clinicId: string, stored: unknown = patientListFilters$.peek()) =>
  forClinic(clinicId, sanitizePersistedParams(stored));

export const rememberListFilters = (clinicId: string, params: PatientFilterParams) =>
  patientListFilters$.set({ ...params, clinicId });
