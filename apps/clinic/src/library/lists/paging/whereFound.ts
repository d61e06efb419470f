import { cleanSearchTerm } from '@quorvelane/domain/arabic';
import { sql } from 'kysely';
import { anyHolds } from '#/library/data/anyHolds';
import { embedSql } from '#/library/data/embedSql';
import { compoundSpellings } from '#/library/data/search/compoundSpellings';
import { getExactIdsQuery } from '#/library/data/search/exactMatches';
import { phoneSearchTerms } from '#/library/data/search/phoneSearchTerms';
import { getBeginningIdsQuery, getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { exactFirst, inParts, isNot } from './exactFirst';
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
 * Limits a query to the rows that one of the terms finds. On top is what is called or numbered exactly so, then come names
 * that begin so: "الياس" may also be an article before "ياس", and finds "ياسر". The search is a subquery: with a limited
 * list of the best matches, pages would be empty if other clinics had the better ones.
 */
export const whereFound = <Row>(query: ListQuery<Row>, table: string, terms: readonly string[]): ListQuery<Row> => {
  if (terms.length === 0) return query;
  const isIn = (ids: readonly [sql: string, parameters: readonly unknown[]]) =>
    sql<boolean>`${sql.ref(`${table}.id`)} IN ${embedSql(...ids)}`;
  const exact = getExactIdsQuery(terms, table);
  // The exact ones first: for those, SQLite then doesn't search at all.
  const found = [...(exact ? [exact] : []), ...terms.map((term) => getMatchingIdsQuery(term, table))].map(isIn);
  const list = query.where(anyHolds(found));
  if (!exact) return list;
  const isExact = isIn(exact);
  const beginning = getBeginningIdsQuery(terms, table);
  if (!beginning) return exactFirst(list, isExact);
  const isNext = isIn(beginning);
  const others = list.where(isNot(isExact)).where(isNot(isNext));
  return inParts(list, [query.where(isExact), query.where(isNext).where(isNot(isExact)), others]);
};
