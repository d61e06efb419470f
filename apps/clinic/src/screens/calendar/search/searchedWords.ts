import { type RawBuilder, sql } from 'kysely';
import { embedSql } from '#/library/data/embedSql';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { searchWords } from '#/library/data/search/searchWords';
import type { NamedLike } from './searchedNames';

export type Condition = RawBuilder<boolean>;

/** A typed word, and who or what has it in their name. */
export type SearchedWord = { word: string; names: NamedLike };

/** Half of all words begin with it. */
const ARTICLE = 'ال';

/** The words that tell something: neither a title nor one of which the second letter is still to be typed. */
export const tellingWords = (typed: string) => [
  ...new Set(searchWords(typed).filter((word) => (word.length > 1 && word !== ARTICLE) || /\p{N}/u.test(word))),
];

export const idsLike = (word: string, table: string) => embedSql(...getMatchingIdsQuery(word, table));

/** As `unionAll` of the query builder, for any number of queries. */
export const together = (queries: readonly RawBuilder<unknown>[]) => sql.join(queries, sql` union all `);
