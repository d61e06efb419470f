import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** A treatment's notes, latest first, including those of unknown authors. */
export const createBuildTreatmentNotesQuery = (treatmentId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatment_notes')
    .leftJoin('user_organization_associations as author', 'author.id', 'treatment_notes.created_by_member_id')
    .leftJoin('user_profiles', 'user_profiles.user_id', 'author.user_id')
    .where('treatment_notes.treatment_id', '=', treatmentId)
    .select([
      'treatment_notes.id',
      'treatment_notes.id as key',
      'treatment_notes.body',
      'treatment_notes.created_at',
      'treatment_notes.created_by_member_id',
      'author.user_id as author_user_id',
      'user_profiles.first_name as author_first_name',
      'user_profiles.last_name as author_last_name',
    ])
    .orderBy('treatment_notes.created_at', 'desc')
    .orderBy('treatment_notes.id', 'desc');
