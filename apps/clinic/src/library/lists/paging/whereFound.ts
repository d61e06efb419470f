import { cleanSearchTerm } from '@quorvelane/domain/arabic';
import { sql } from 'kysely';
import { embedSql } from '#/library/data/embedSql';
import { compoundSpellings } from '#/library/data/search/compoundSpellings';
import { phoneSearchTerms } from '#/library/data/search/phoneSearchTerms';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import type { ListQuery } from './ListQuery';

/**
 * What is searched for when somebody typed this: nothing when it holds no letter and no digit, a phone number also as
 * it is dialled from abroad, and a name in two parts also in one word.
 */
export const searchTermsOf = (filterText: string | null | undefined, country?: string | null): string[] =>
  filterText && cleanSearchTerm(filterText)
    ? [...new Set([filterText, ...compoundSpellings(filterText)].flatMap((text) => phoneSearchTerms(text, country)))]
    : [];

/**
 * Limits a query to the rows that one of the terms finds. The search is a subquery: with a limited list of the best
 * matches, pages would be empty if other clinics had the better ones.
 */
export const whereFound = <Row>(query: ListQuery<Row>, table: string, terms: readonly string[]): ListQuery<Row> => {
  if (terms.length === 0) return query;
  const found = terms.map((term) => sql`${sql.ref(`${table}.id`)} IN ${embedSql(...getMatchingIdsQuery(term, table))}`);
  return query.where(sql<boolean>`(${sql.join(found, sql` OR `)})`);
};
