import { isolate } from '@quorvelane/domain/arabic';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { getFullName } from '#/utils/getFullName';
import { namesakeNumberExpr } from './namesakeSql';

/**
 * A patient's full name, to say once whom something was about. Where others have the same name, what tells them apart
 * follows: "لمى الزعبي (1143)".
 */
export const readNumberedName = async (
  db: Kysely<ClinicDatabase>,
  patientId: string,
  numberFormatter: Pick<Intl.NumberFormat, 'format'>,
) => {
  const patient = await db
    .selectFrom('patient_profiles')
    .select(['first_name', 'last_name', namesakeNumberExpr.as('number')])
    .where('patient_profiles.id', '=', patientId)
    .executeTakeFirst();
  const name = getFullName(patient ?? {});
  return patient?.number ? `${name} (${isolate(withLocalDigits(patient.number, numberFormatter))})` : name;
};
