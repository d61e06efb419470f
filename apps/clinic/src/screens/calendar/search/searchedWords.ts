import { type RawBuilder, sql } from 'kysely';
import { embedSql } from '#/library/data/embedSql';
import { getMatchingIdsQuery } from '#/library/data/search/searchTables';
import { searchWords } from '#/library/data/search/searchWords';
import type { NamedLike } from './searchedNames';

export type Condition = RawBuilder<boolean>;

/** A typed word, and the members, chairs and services whose names contain it. */
export type SearchedWord = { word: string; names: NamedLike };

/** The Arabic article, with which half of all words begin. */
const ARTICLE = 'ال';

/** The typed words that are worth searching for: no articles or single letters, such as the title "د.". */
export const tellingWords = (typed: string) => [
  ...new Set(searchWords(typed).filter((word) => (word.length > 1 && word !== ARTICLE) || /\p{N}/u.test(word))),
];

export const idsLike = (word: string, table: string) => embedSql(...getMatchingIdsQuery(word, table));

export const unionAll = (queries: readonly RawBuilder<unknown>[]) => sql.join(queries, sql` union all `);
