import { isolate } from '@quorvelane/domain/arabic';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { getFullName } from '#/utils/getFullName';
import { createBuildNamesakesQuery } from './createBuildNamesakesQuery';

/**
 * A patient's full name, to say once whom something was about. Where others have the same name, the file number follows:
 * "لمى الزعبي (1143)".
 */
export const readNumberedName = async (
  db: Kysely<ClinicDatabase>,
  patientId: string,
  numberFormatter: Pick<Intl.NumberFormat, 'format'>,
) => {
  const patients = db.selectFrom('patient_profiles').select(['first_name', 'last_name']);
  const name = getFullName((await patients.where('id', '=', patientId).executeTakeFirst()) ?? {});
  const number = (await createBuildNamesakesQuery([patientId])(db).executeTakeFirst())?.org_local_id;
  return number ? `${name} (${isolate(withLocalDigits(number, numberFormatter))})` : name;
};
