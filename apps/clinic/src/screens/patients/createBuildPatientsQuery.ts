import { cleanSearchTerm } from '@quorvelane/domain/arabic';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { embedSql } from '../../library/data/embedSql';
import { phoneSearchTerms } from '../../library/data/search/phoneSearchTerms';
import { getSearchTableQuery } from '../../library/data/search/searchTables';

type Options = {
  organizationId: string;
  /** What somebody typed, as it is; nothing to search for finds everybody. */
  searchTerm: string;
  /** The clinic's country, for phone numbers typed as they are dialled there. */
  country?: string | null;
  limit: number;
};

const EVERY_MATCH = { limit: null, offset: null };

/** A clinic's patients with their first phone number, the last changed first. */
export const createBuildPatientsQuery =
  ({ organizationId, searchTerm, country, limit }: Options) =>
  (db: Kysely<ClinicDatabase>) => {
    const terms = cleanSearchTerm(searchTerm) ? phoneSearchTerms(searchTerm, country) : [];
    const matches = terms.map((term) => embedSql(...getSearchTableQuery(term, 'patient_profiles', EVERY_MATCH)));
    return db
      .selectFrom('patient_profiles')
      .select((row) => [
        'id',
        'first_name',
        'last_name',
        'org_local_id',
        row
          .selectFrom('patient_phone_numbers')
          .select('value')
          .whereRef('patient_phone_numbers.patient_profile_id', '=', 'patient_profiles.id')
          .orderBy('order_key')
          .limit(1)
          .as('phone'),
      ])
      .where('organization_id', '=', organizationId)
      .where('archived_at', 'is', null)
      .$if(matches.length > 0, (query) =>
        query.where((where) => where.or(matches.map((match) => where('id', 'in', match)))),
      )
      .orderBy('updated_at', 'desc')
      .orderBy('created_at', 'desc')
      .limit(limit);
  };
