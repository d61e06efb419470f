import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { isAmong } from '#/library/data/isAmong';

type Asked = {
  organizationId: string;
  /** The patient in the form, who is left out. */
  patientId: string | null | undefined;
  /** The numbers in the format in which they are stored. */
  numbers: readonly string[];
  kind: 'phone' | 'file';
};

/** The clinic's other patients with one of these phone or file numbers. */
export const createBuildNumberOwnersQuery =
  ({ organizationId, patientId, numbers, kind }: Asked) =>
  (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('patient_profiles as patient')
      .select(['patient.id', 'patient.first_name', 'patient.last_name'])
      .where('patient.organization_id', '=', organizationId)
      .where('patient.id', '<>', patientId ?? '')
      .$if(kind === 'file', (patients) => patients.where(isAmong('patient.org_local_id', numbers)))
      .$if(kind === 'phone', (patients) =>
        patients.where('patient.id', 'in', ({ selectFrom }) =>
          selectFrom('patient_phone_numbers as phone')
            .select('phone.patient_profile_id')
            .where(isAmong('phone.value', numbers)),
        ),
      )
      .orderBy('patient.created_at')
      .limit(5);
