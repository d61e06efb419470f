import { isolate } from '@quorvelane/domain/arabic';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { getFullName } from '#/utils/getFullName';
import { namesakeNumberExpr } from './namesakeSql';

type NamedPatient = Parameters<typeof getFullName>[0] & { patient_number: string | null };

/**
 * A patient's full name, to say once whom something was about. Where others have the same name, what tells them apart
 * follows: "لمى الزعبي (1143)".
 */
export const writeNumberedName = (patient: NamedPatient, numberFormatter: Pick<Intl.NumberFormat, 'format'>) => {
  const name = getFullName(patient);
  const number = patient.patient_number;
  return number ? `${name} (${isolate(withLocalDigits(number, numberFormatter))})` : name;
};

/** The same for a patient of whom only the id is known. */
export const readNumberedName = async (
  db: Kysely<ClinicDatabase>,
  patientId: string,
  numberFormatter: Pick<Intl.NumberFormat, 'format'>,
) => {
  const patient = await db
    .selectFrom('patient_profiles')
    .select(['first_name', 'last_name', namesakeNumberExpr.as('patient_number')])
    .where('patient_profiles.id', '=', patientId)
    .executeTakeFirst();
  return patient ? writeNumberedName(patient, numberFormatter) : '';
};
