import type { CommonPowerSyncDatabase } from '@powersync/common';
import { cleanSearchTerm, normalizeArabic, toWesternDigits } from '@quorvelane/domain/arabic';
import { type FtsDefinition, ftsIndexName, getFtsIndexes, TRIGRAM_TOKENIZER } from '@quorvelane/domain/ftsTables';

export const FTS_HIGHLIGHT_START = '\ue000';
export const FTS_HIGHLIGHT_END = '\ue001';

const TRIGRAM_LENGTH = 3;
const DEFAULT_LIMIT = 100;

/** Null leaves a bound out. */
export type SearchOptions = { limit?: number | null; offset?: number | null };
export type HighlightOptions = SearchOptions & {
  /** Only these rows, as those that a page shows. */
  ids?: readonly string[];
};
export type SearchSystem = { powersync: CommonPowerSyncDatabase | null };
export type HighlightedMatch = { id: string; highlights: Record<string, string> };

const eitherOf = (forms: readonly [string, string]) =>
  forms[0] === forms[1] ? forms[0] : forms.map((form) => `(${form})`).join(' OR ');

/** A NUL character, as some programs copy along, would end the SQL text. */
const phrase = (text: string) => `"${text.toLowerCase().replaceAll('\0', '').replaceAll('"', '""')}"`;

const ARTICLE = /^ال(?=..)/;

/** The last word may still be being typed. */
const inSentences = (words: string) =>
  words
    .split(' ')
    .map((word, index, all) => {
      const bare = word.replace(ARTICLE, '') + (index === all.length - 1 ? '*' : '');
      return `(${bare} OR ال${bare})`;
    })
    .join(' AND ');

/** What an index is asked for a term; undefined when it can't answer. */
const matchExpression = ({ tokenizer, hasSentences }: FtsDefinition, term: string): string | undefined => {
  if (tokenizer === TRIGRAM_TOKENIZER) {
    const trimmed = term.trim();
    return trimmed.length < TRIGRAM_LENGTH ? undefined : eitherOf([phrase(trimmed), phrase(toWesternDigits(trimmed))]);
  }
  const words = cleanSearchTerm(term);
  const ask = hasSentences ? inSentences : (typed: string) => `${typed}*`;
  return words ? eitherOf([ask(normalizeArabic(words)), ask(normalizeArabic(toWesternDigits(words)))]) : undefined;
};

const matchesOf = (tableName: string, term: string) =>
  getFtsIndexes(tableName).flatMap((definition) => {
    const expression = matchExpression(definition, term);
    return expression ? [{ definition, index: ftsIndexName(definition), expression }] : [];
  });

/**
 * The query of the matching ids, best first. A row that several indexes find may stand in it once for each: use
 * it as a set, or take the ids in order.
 */
export const getSearchTableQuery = (
  term: string,
  tableName: string,
  { limit = DEFAULT_LIMIT, offset = 0 }: SearchOptions = {},
): [sql: string, parameters: (string | number)[]] => {
  const matches = matchesOf(tableName, term);
  const [first] = getFtsIndexes(tableName);
  if (matches.length === 0) {
    return [first ? `SELECT id FROM ${ftsIndexName(first)} WHERE 0` : 'SELECT NULL AS id WHERE 0', []];
  }
  const parts = matches.map(({ index }) => `SELECT id, rank FROM ${index} WHERE ${index} MATCH ?`);
  const parameters: (string | number)[] = matches.map(({ expression }) => expression);
  let sql = `SELECT id FROM (${parts.join(' UNION ')}) ORDER BY rank`;
  // SQLite knows no offset without a limit.
  if (typeof limit === 'number' || typeof offset === 'number') {
    sql += ' LIMIT ?';
    parameters.push(limit ?? -1);
  }
  if (typeof offset === 'number') {
    sql += ' OFFSET ?';
    parameters.push(offset);
  }
  return [sql, parameters];
};

/**
 * The query of all matching ids as a set, in no order. Asking the index itself would read every column of each match to
 * rank it: for the first letters of a name that takes longer than everything else.
 */
export const getMatchingIdsQuery = (term: string, tableName: string): [sql: string, parameters: string[]] => {
  const matches = matchesOf(tableName, term);
  const parts = matches.map(
    ({ index }) => `SELECT id FROM ${index}_text WHERE rowid IN (SELECT rowid FROM ${index} WHERE ${index} MATCH ?)`,
  );
  return [parts.join(' UNION ALL ') || 'SELECT NULL AS id WHERE 0', matches.map(({ expression }) => expression)];
};

/** The query of the rowids of the matches, which the index can answer alone. */
export const getMatchingPlacesQuery = (term: string, tableName: string): [sql: string, parameters: string[]] => {
  const matches = matchesOf(tableName, term).filter(({ definition }) => !definition.source);
  const parts = matches.map(({ index }) => `SELECT rowid FROM ${index} WHERE ${index} MATCH ?`);
  return [parts.join(' UNION ALL ') || 'SELECT NULL WHERE 0', matches.map(({ expression }) => expression)];
};

const databaseOf = ({ powersync }: SearchSystem) => {
  if (!powersync) throw new Error('The database is not open');
  return powersync;
};

export const searchTable = (system: SearchSystem, term: string, tableName: string, options?: SearchOptions) =>
  databaseOf(system).getAll<{ id: string }>(...getSearchTableQuery(term, tableName, options));

export const getSearchResultsCount = async (system: SearchSystem, term: string, tableName: string) => {
  const ids = new Set<string>();
  for (const { index, expression } of matchesOf(tableName, term)) {
    const rows = await databaseOf(system).getAll<{ id: string }>(`SELECT id FROM ${index} WHERE ${index} MATCH ?`, [
      expression,
    ]);
    for (const { id } of rows) ids.add(id);
  }
  return ids.size;
};

/** The matching ids with the texts that were searched, the matches in them between the two marks. */
export const searchTableHighlight = async (
  system: SearchSystem,
  term: string,
  tableName: string,
  { limit = DEFAULT_LIMIT, offset = 0, ids }: HighlightOptions = {},
): Promise<HighlightedMatch[]> => {
  const start = offset ?? 0;
  const end = typeof limit === 'number' ? start + limit : null;
  const found = new Map<string, Record<string, string>>();
  for (const { definition, index, expression } of matchesOf(tableName, term)) {
    const highlighted = definition.columns.map(
      (column, position) => `highlight(${index}, ${position + 1}, ?, ?) AS hl_${column}`,
    );
    const rows = await databaseOf(system).getAll<Record<string, string | null>>(
      `SELECT id, ${highlighted.join(', ')} FROM ${index} WHERE ${index} MATCH ?${ids ? ' AND id IN (SELECT value FROM json_each(?))' : ''} ORDER BY rank${end === null ? '' : ' LIMIT ?'}`,
      [
        ...definition.columns.flatMap(() => [FTS_HIGHLIGHT_START, FTS_HIGHLIGHT_END]),
        expression,
        ...(ids ? [JSON.stringify(ids)] : []),
        ...(end === null ? [] : [end]),
      ],
    );
    for (const row of rows) {
      const id = row.id as string;
      const highlights = found.get(id) ?? {};
      for (const column of definition.columns) highlights[column] = row[`hl_${column}`] ?? '';
      found.set(id, highlights);
    }
  }
  return [...found].slice(start, end ?? undefined).map(([id, highlights]) => ({ id, highlights }));
};

export const searchTodosWithFts = async (system: SearchSystem, term: string, options?: SearchOptions) =>
  (await searchTable(system, term, 'todos', options)).map(({ id }) => id);
