import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { anyHolds } from '#/library/data/anyHolds';
import { embedSql } from '#/library/data/embedSql';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { searchWords } from '#/library/data/search/searchWords';
import { treatmentTypesNamedLike } from '#/records/services/treatmentTypeNames';

/** Whether each typed word is in a piece of lab work, in its note, in its treatment's service or its patient's name. */
export const findLabWork = (db: Kysely<ClinicDatabase>, organizationId: string, typed: string): RawBuilder<boolean>[] =>
  [...new Set(searchWords(typed))].map((word) =>
    anyHolds([
      sql`treatments.patient_profile_id in ${embedSql(...getMatchingIdsQuery(word, 'patient_profiles'))}`,
      sql`treatments.treatment_type_id in ${treatmentTypesNamedLike(db, organizationId, word)}`,
      arabicLikeContains(sql`coalesce(lab_work_items.name, '') || ' ' || coalesce(lab_work_items.notes, '')`, word),
    ]),
  );
