import { type RawBuilder, sql } from 'kysely';
import { embedSql } from '#/library/data/embedSql';
import { getExactIdsQuery } from '#/library/data/search/exactMatches';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { searchTermsOf } from '#/library/lists/paging/whereFound';

/** Up to three digits. Many phone numbers contain them, so beside other words they are not taken for a part of one. */
export const PHONE_NUMBERS_BEGIN = /^\p{N}{1,3}$/u;

/** The ids of the patients that the patients' list would find, for searches in lists of their records. */
export const patientsLike = (typed: string, country: string | null | undefined): RawBuilder<unknown> => {
  const ids = searchTermsOf(typed, country).map(
    (term) => sql`select id from ${embedSql(...getMatchingIdsQuery(term, 'patient_profiles'))}`,
  );
  return sql`(${sql.join(ids, sql` union all `)})`;
};

/** The ids of the patients whose file number, phone number or whole name was typed. */
export const patientsCalled = (typed: string, country: string | null | undefined): RawBuilder<unknown> =>
  embedSql(...(getExactIdsQuery(searchTermsOf(typed, country), 'patient_profiles') ?? ['select null where 0', []]));
