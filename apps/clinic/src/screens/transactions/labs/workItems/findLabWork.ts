import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { anyHolds } from '#/library/data/anyHolds';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';
import { searchWords } from '#/library/data/search/searchWords';
import { patientsLike } from '#/records/patients/patientsLike';
import { treatmentTypesNamedLike } from '#/records/services/treatmentTypeNames';

type Search = {
  organizationId: string;
  /** The clinic's country: phone numbers in a search are typed as they are dialled there. */
  country?: string | null;
  searchText: string;
};

/**
 * The condition for lab work that a search finds: each word is in its name, its note, its treatment's service or its
 * patient, or the whole text finds the patient as in the patients' list. Null without a search.
 */
export const findLabWork = (
  db: Kysely<ClinicDatabase>,
  { organizationId, country, searchText }: Search,
): RawBuilder<boolean> | null => {
  const words = [...new Set(searchWords(searchText))];
  if (words.length === 0) return null;
  const isOfPatient = (typed: string) => sql<boolean>`treatments.patient_profile_id in ${patientsLike(typed, country)}`;
  const isLike = (word: string) =>
    anyHolds([
      isOfPatient(word),
      sql`treatments.treatment_type_id in ${treatmentTypesNamedLike(db, organizationId, word)}`,
      arabicLikeContains(sql`coalesce(lab_work_items.name, '') || ' ' || coalesce(lab_work_items.notes, '')`, word),
    ]);
  return anyHolds([isOfPatient(searchText), allHold(words.map(isLike))]);
};
