import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { anyHolds } from '#/library/data/anyHolds';
import { embedSql } from '#/library/data/embedSql';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { searchWords } from '#/library/data/search/searchWords';
import { PHONE_NUMBERS_BEGIN, patientsLike } from '#/records/patients/patientsLike';
import { treatmentTypesNamedLike } from '#/records/services/treatmentTypeNames';
import type { ToothId, ToothNumberingSystem } from '#/records/teeth/toothIds';
import { toothIdsMatchingWord, toothNumberOfWord } from '#/records/teeth/toothNumbers';
import { TREATMENT_DOCTOR, TREATMENT_ID, TREATMENT_PATIENT, TREATMENT_SERVICE } from './treatmentOrderColumns';

type Condition = RawBuilder<boolean>;

export type TreatmentSearch = {
  searchText: string;
  organizationId: string;
  /** The clinic's country, for phone numbers in its local format. */
  country?: string | null;
  toothNumbering: ToothNumberingSystem;
  /** All treatments are of the same doctor, so doctors' names are not searched. */
  isOfOneDoctor?: boolean;
};

export const hasAnyTooth = (teeth: readonly ToothId[]): Condition =>
  sql`${TREATMENT_ID} in (select treatment_id from treatment_tooth_associations where tooth_id in ${among(teeth)})`;

const isOfPatientLike = (typed: string, country: TreatmentSearch['country']): Condition =>
  sql`${TREATMENT_PATIENT} in ${patientsLike(typed, country)}`;

/** Conditions by which a treatment can match a word, except for its patient. */
const mentions = (
  db: Kysely<ClinicDatabase>,
  { organizationId, toothNumbering, isOfOneDoctor = false }: TreatmentSearch,
  word: string,
): Condition[] => {
  const doctors = db
    .selectFrom('user_organization_associations as member')
    .innerJoin('user_profiles as profile', 'profile.user_id', 'member.user_id')
    .where('member.organization_id', '=', organizationId)
    .where(arabicLikeContains(sql`coalesce(profile.first_name, '') || ' ' || coalesce(profile.last_name, '')`, word))
    .select('member.id');
  const labels = db
    .selectFrom('treatment_labels')
    .where('organization_id', '=', organizationId)
    .where(arabicLikeContains(sql.ref('label'), word))
    .select('id');
  const teeth = toothIdsMatchingWord(word, toothNumbering);
  return [
    sql`${TREATMENT_SERVICE} in ${treatmentTypesNamedLike(db, organizationId, word)}`,
    ...(isOfOneDoctor ? [] : [sql<boolean>`${TREATMENT_DOCTOR} in ${doctors}`]),
    sql`${TREATMENT_ID} in (select treatment_id from treatment_label_associations where treatment_label_id in ${labels})`,
    // Notes are not searched for single letters, which most of them contain.
    ...(word.length > 1
      ? [sql<boolean>`${TREATMENT_ID} in ${embedSql(...getMatchingIdsQuery(word, 'treatments'))}`]
      : []),
    ...(teeth.length > 0 ? [hasAnyTooth(teeth)] : []),
  ];
};

/**
 * The condition for a search: each word matches the treatment or its patient, or the whole text finds the patient as in
 * the patients' list. Undefined if the text is blank.
 */
export const treatmentSearchPredicate = (
  db: Kysely<ClinicDatabase>,
  search: TreatmentSearch,
): Condition | undefined => {
  const { searchText, country } = search;
  const words = [...new Set(searchWords(searchText))];
  const [first, ...more] = words;
  if (!first) return undefined;
  // A single tooth number is not searched for among patients, because it would match many phone numbers.
  const isTooth = more.length === 0 && toothNumberOfWord(first) !== null;
  const patient = isTooth ? [] : [isOfPatientLike(searchText, country)];
  if (more.length === 0) return anyHolds([...patient, ...mentions(db, search, first)]);
  const each = words.map((word) =>
    anyHolds([
      ...mentions(db, search, word),
      ...(PHONE_NUMBERS_BEGIN.test(word) ? [] : [isOfPatientLike(word, country)]),
    ]),
  );
  return anyHolds([...patient, sql`(${sql.join(each, sql` and `)})`]);
};
