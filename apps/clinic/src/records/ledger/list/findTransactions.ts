import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { anyHolds } from '#/library/data/anyHolds';
import { embedSql } from '#/library/data/embedSql';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { searchWords } from '#/library/data/search/searchWords';
import { treatmentTypesNamedLike } from '#/records/services/treatmentTypeNames';
import { TREATMENT_ID, TREATMENT_PATIENT, TREATMENT_SERVICE } from '#/records/treatments/list/treatmentOrderColumns';
import { TRANSACTION_ID } from '../transactionConditions';

const idsLike = (word: string, table: string) => embedSql(...getMatchingIdsQuery(word, table));

/**
 * Whether each typed word occurs in a money row's service, patient's name or note, or in the note of its payment. The
 * matches of each word are found once, in a common table expression.
 */
export const findTransactions = (
  db: Kysely<ClinicDatabase>,
  organizationId: string,
  typed: string,
  /** Where else a list looks for a word. */
  isAlsoFound: (word: string) => readonly RawBuilder<boolean>[] = () => [],
) => {
  const words = [...new Set(searchWords(typed))].map((word, index) => {
    const [patients, treatments] = [sql.raw(`patients_${index}`), sql.raw(`treatments_${index}`)];
    return {
      tables: [
        sql`${patients}(id) as materialized ${idsLike(word, 'patient_profiles')}`,
        sql`${treatments}(id) as materialized (select ${TREATMENT_ID} from treatments
          where ${TREATMENT_PATIENT} in ${patients}
          or ${TREATMENT_SERVICE} in ${treatmentTypesNamedLike(db, organizationId, word)})`,
      ],
      isFound: anyHolds([
        sql`+transactions.patient_profile_id in ${patients}`,
        sql`+transactions.treatment_id in ${treatments}`,
        sql`${TRANSACTION_ID} in ${idsLike(word, 'transactions')}`,
        sql`+transactions.payment_group_id in ${idsLike(word, 'payment_groups')}`,
        ...isAlsoFound(word),
      ]),
    };
  });
  return { tables: words.flatMap(({ tables }) => tables), conditions: words.map(({ isFound }) => isFound) };
};
