import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { isAmong } from '#/library/data/isAmong';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';

type Db = Kysely<ClinicDatabase>;

/**
 * Notes the names of files before they are added, so that somebody hears of those that an interruption has lost. They
 * stand in the database, since small values elsewhere may not outlast a power cut. `id` is that of the later document.
 */
export const noteFilesBeingAdded = async (
  db: Db,
  files: readonly { id: string; name: string }[],
  { addingId, patientId }: { addingId: string; patientId: string },
) => {
  if (files.length === 0) return;
  const rows = files.map((file) => ({ ...file, adding_id: addingId, patient_profile_id: patientId }));
  await db.insertInto('files_being_added').values(rows).execute();
};

export const forgetFilesBeingAdded = async (db: Db, ids: readonly string[]) => {
  await db.deleteFrom('files_being_added').where(isAmong('id', ids)).execute();
};

/** For patients who were deleted meanwhile. Before the first sync, a patient who is missing may still arrive. */
export const forgetFilesOfDeletedPatients = async (db: Db) => {
  await db
    .deleteFrom('files_being_added')
    .where('patient_profile_id', 'not in', (patients) => patients.selectFrom('patient_profiles').select('id'))
    .execute();
};

/** All addings that go on, or were interrupted. */
export const buildUnfinishedAddingsQuery = (db: Db) =>
  db.selectFrom('files_being_added').select('adding_id').distinct();

/** The files that these addings have left out. */
export const createBuildInterruptedFilesQuery = rememberBuilders(
  (organizationId: string | null, addingIds: readonly string[]) => (db: Db) =>
    db
      .selectFrom('files_being_added')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'files_being_added.patient_profile_id')
      .where('patient_profiles.organization_id', '=', organizationId)
      .where(isAmong('files_being_added.adding_id', addingIds))
      .select(['files_being_added.id', 'files_being_added.name', 'patient_profile_id', 'first_name', 'last_name'])
      .select(namesakeNumberExpr.as('patient_number'))
      .orderBy('files_being_added.name'),
);
