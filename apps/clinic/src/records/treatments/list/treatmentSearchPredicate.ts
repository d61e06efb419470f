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
  /** The clinic's, for phone numbers typed as they are dialled there. */
  country?: string | null;
  toothNumbering: ToothNumberingSystem;
  /** All treatments are of the same doctor, whose name finds nothing then. */
  isOfOneDoctor?: boolean;
};

export const hasAnyTooth = (teeth: readonly ToothId[]): Condition =>
  sql`${TREATMENT_ID} in (select treatment_id from treatment_tooth_associations where tooth_id in ${among(teeth)})`;

const isOfPatientLike = (typed: string, country: TreatmentSearch['country']): Condition =>
  sql`${TREATMENT_PATIENT} in ${patientsLike(typed, country)}`;

/** Ways in which a treatment has to do with a word, its patient aside. */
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
    // A single letter says nothing of a note, and stands in most of them.
    ...(word.length > 1
      ? [sql<boolean>`${TREATMENT_ID} in ${embedSql(...getMatchingIdsQuery(word, 'treatments'))}`]
      : []),
    ...(teeth.length > 0 ? [hasAnyTooth(teeth)] : []),
  ];
};

/**
 * Whether each word has to do with a treatment or with its patient, or all of them are how the patients' list would
 * find the patient. Undefined when nothing is searched for.
 */
export const treatmentSearchPredicate = (
  db: Kysely<ClinicDatabase>,
  search: TreatmentSearch,
): Condition | undefined => {
  const { searchText, country } = search;
  const words = [...new Set(searchWords(searchText))];
  const [first, ...more] = words;
  if (!first) return undefined;
  // Every phone number begins with the digits of a few teeth.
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
