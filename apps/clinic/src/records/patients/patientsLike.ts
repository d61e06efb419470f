import { type RawBuilder, sql } from 'kysely';
import { embedSql } from '#/library/data/embedSql';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { searchTermsOf } from '#/library/lists/paging/whereFound';

/** Every phone number begins with them: beside other words such a number rather means something else. */
export const PHONE_NUMBERS_BEGIN = /^\p{N}{1,3}$/u;

/** The ids of the patients whom the list of patients finds by this, for lists of what belongs to them. */
export const patientsLike = (typed: string, country: string | null | undefined): RawBuilder<unknown> => {
  const ids = searchTermsOf(typed, country).map(
    (term) => sql`select id from ${embedSql(...getMatchingIdsQuery(term, 'patient_profiles'))}`,
  );
  return sql`(${sql.join(ids, sql` union all `)})`;
};
