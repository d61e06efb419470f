import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { DbHelpers } from '../../../library/data/dbHelpers';

/** A patient of this clinic with numbers and labels, each as a JSON array; no row for a patient of another clinic. */
export const createBuildPatientProfileForLayoutQuery =
  (patientId: string, organizationId: string) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', { jsonArrayFrom, patientPhoneNumbersJson }: DbHelpers) =>
    db
      .selectFrom('patient_profiles')
      .where('patient_profiles.id', '=', patientId)
      .where('patient_profiles.organization_id', '=', organizationId)
      .limit(1)
      .selectAll('patient_profiles')
      .select((row) => [
        patientPhoneNumbersJson(row.ref('patient_profiles.id')).as('phone_numbers'),
        jsonArrayFrom(
          row
            .selectFrom('patient_profile_label_associations as link')
            .innerJoin('patient_profile_labels as label', 'label.id', 'link.patient_profile_label_id')
            .whereRef('link.patient_profile_id', '=', 'patient_profiles.id')
            .select(['label.id', 'label.label', 'label.hex_color']),
        ).as('labels'),
      ]);
