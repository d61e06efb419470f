import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { getFullName } from '../../../utils/getFullName';

type Patient = { id: string; first_name: string | null; last_name: string | null };

export type PatientChoice =
  /** Chosen when the list opened, and so at its top. */
  | { kind: 'pinned'; key: string; id: string; name: string }
  | { kind: 'divider'; key: string }
  | { kind: 'result'; key: string; id: string; name: string };

/** The clinic's patients by name alone, those changed last first. */
export const createBuildPatientNamesQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_profiles')
    .select(['patient_profiles.id', 'patient_profiles.first_name', 'patient_profiles.last_name'])
    .where('patient_profiles.organization_id', '=', organizationId)
    .orderBy('patient_profiles.updated_at', 'desc')
    .orderBy('patient_profiles.created_at', 'desc');

/** Those of them who are chosen; one of another clinic, or who is gone, is none of them. */
export const createBuildChosenPatientsQuery =
  (organizationId: string, ids: readonly string[]) => (db: Kysely<ClinicDatabase>) =>
    createBuildPatientNamesQuery(organizationId)(db).where('patient_profiles.id', 'in', ids);

export const listPatientChoices = (pinned: readonly Patient[], found: readonly Patient[]): PatientChoice[] => [
  ...pinned.map((patient) => ({
    kind: 'pinned' as const,
    key: `pinned:${patient.id}`,
    id: patient.id,
    name: getFullName(patient),
  })),
  ...(pinned.length > 0 && found.length > 0 ? [{ kind: 'divider' as const, key: 'divider' }] : []),
  ...found.map((patient) => ({ kind: 'result' as const, key: patient.id, id: patient.id, name: getFullName(patient) })),
];
