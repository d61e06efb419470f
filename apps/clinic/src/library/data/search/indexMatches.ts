import {
  cleanSearchTerm,
  foldArabicSql,
  normalizeArabic,
  toWesternDigits,
  withoutArticle,
} from '@quorvelane/domain/arabic';
import { type FtsDefinition, ftsIndexName, getFtsIndexes, TRIGRAM_TOKENIZER } from '@quorvelane/domain/ftsTables';
import { containing } from './arabicLikeContains';
import { numberSpellings, numbersWithZeros } from './exactMatches';

/** Full-text indexes that could not be made on this device. */
export const missingIndexes = new Set<string>();

const TRIGRAM_LENGTH = 3;

const eitherOf = (forms: readonly [string, string]) =>
  forms[0] === forms[1] ? forms[0] : forms.map((form) => `(${form})`).join(' OR ');

/** A quoted phrase for FTS5. NUL characters, which some programs copy along, would end the SQL text. */
const phrase = (text: string) => `"${text.toLowerCase().replaceAll('\0', '').replaceAll('"', '""')}"`;

/** Each word with its article or without. The last one may still be being typed. */
const withArticles = (words: string) =>
  words
    .split(' ')
    .map((word, index, all) => {
      const bare = normalizeArabic(withoutArticle(word)) + (index === all.length - 1 ? '*' : '');
      return /^\p{N}/u.test(bare) ? bare : `(${bare} OR ال${bare})`;
    })
    .join(' AND ');

/** The FTS5 expression for a term; undefined when there is nothing to find. */
const matchExpression = ({ tokenizer }: FtsDefinition, term: string): string | undefined => {
  if (tokenizer === TRIGRAM_TOKENIZER) {
    const trimmed = term.trim();
    return eitherOf([phrase(trimmed), phrase(toWesternDigits(trimmed))]);
  }
  const words = cleanSearchTerm(term);
  return words ? eitherOf([withArticles(words), withArticles(toWesternDigits(words))]) : undefined;
};

export type IndexMatches = {
  definition: FtsDefinition;
  index: string;
  /** What can be marked in the texts: the matches, the whole text, which is the match, or nothing. */
  marked: 'matches' | 'all' | 'nothing';
  /** The SQL from "FROM" to the end of the condition. It offers the matches' `rowid`, `id`, `rank` and texts. */
  found: string;
  parameters: string[];
};

/**
 * Replaces a missing index by reading all rows, which takes a moment in a large clinic. It finds a little more, since
 * the words may also be parts of others.
 */
const scanTexts = (definition: FtsDefinition, index: string, term: string): IndexMatches => {
  const { columns, tokenizer } = definition;
  const words = tokenizer === TRIGRAM_TOKENIZER ? [term.trim()] : cleanSearchTerm(term).split(' ');
  const text = foldArabicSql(columns.map((column) => `coalesce(${column}, '')`).join(" || ' ' || "));
  const conditions = words.map(() => "folded LIKE ? ESCAPE '\\'");
  return {
    definition,
    index,
    marked: 'nothing',
    found: `FROM (SELECT *, rowid, 0 AS rank, ${text} AS folded FROM ${index}_text) WHERE ${conditions.join(' AND ')}`,
    parameters: words.map((word) => containing(withoutArticle(word))),
  };
};

/** Finds by its whole text what is too short for an index of parts: the file numbers of a clinic's first patients. */
const findWhole = (definition: FtsDefinition, index: string, term: string): IndexMatches => ({
  definition,
  index,
  marked: 'all',
  found: `FROM (SELECT *, rowid, -1e9 AS rank FROM ${index}_text) WHERE id IN (SELECT id FROM ${definition.tableName}
    WHERE ${definition.columns[0]} IN (SELECT value FROM json_each(?)))`,
  parameters: [JSON.stringify([...numberSpellings(term), ...numbersWithZeros(term)])],
});

/** The matches of each of a table's indexes. Those that can't find the term are left out. */
export const indexMatches = (tableName: string, term: string): IndexMatches[] =>
  getFtsIndexes(tableName).flatMap((definition) => {
    const index = ftsIndexName(definition);
    if (definition.tokenizer === TRIGRAM_TOKENIZER && term.trim().length < TRIGRAM_LENGTH) {
      return cleanSearchTerm(term) ? findWhole(definition, index, term) : [];
    }
    const expression = matchExpression(definition, term);
    if (!expression) return [];
    if (missingIndexes.has(index)) return scanTexts(definition, index, term);
    return {
      definition,
      index,
      marked: 'matches',
      found: `FROM ${index} WHERE ${index} MATCH ?`,
      parameters: [expression],
    };
  });
