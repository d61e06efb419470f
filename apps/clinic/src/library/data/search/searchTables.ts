import type { CommonPowerSyncDatabase } from '@powersync/common';
import { normalizeArabic } from '@quorvelane/domain/arabic';
import { ftsIndexName, getFtsIndexes } from '@quorvelane/domain/ftsTables';
import { indexMatches, missingIndexes } from './indexMatches';
import { searchWords } from './searchWords';

export const FTS_HIGHLIGHT_START = '\ue000';
export const FTS_HIGHLIGHT_END = '\ue001';

const DEFAULT_LIMIT = 100;

/** Null for no limit or offset. */
export type SearchOptions = { limit?: number | null; offset?: number | null };
export type HighlightOptions = SearchOptions & {
  /** Searches only these rows, such as those that a page shows. */
  ids?: readonly string[];
};
export type SearchSystem = { powersync: CommonPowerSyncDatabase | null };
export type HighlightedMatch = { id: string; highlights: Record<string, string> };

/**
 * The query of the matching ids, best first. A row that several indexes find may stand in it once for each: use
 * it as a set, or take the ids in order.
 */
export const getSearchTableQuery = (
  term: string,
  tableName: string,
  { limit = DEFAULT_LIMIT, offset = 0 }: SearchOptions = {},
): [sql: string, parameters: (string | number)[]] => {
  const matches = indexMatches(tableName, term);
  const [first] = getFtsIndexes(tableName);
  if (matches.length === 0) {
    return [first ? `SELECT id FROM ${ftsIndexName(first)}_text WHERE 0` : 'SELECT NULL AS id WHERE 0', []];
  }
  const parts = matches.map(({ found }) => `SELECT id, rank ${found}`);
  const parameters: (string | number)[] = matches.flatMap((match) => match.parameters);
  let sql = `SELECT id FROM (${parts.join(' UNION ')}) ORDER BY rank`;
  // SQLite allows no offset without a limit.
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

/** Splits a term into parts that different columns may hold, such as a patient's name, file number and phone number. */
export const searchParts = (term: string): string[] => {
  const words = searchWords(term);
  const isNumber = (word: string) => /\p{N}/u.test(word);
  return [words.filter((word) => !isNumber(word)).join(' '), ...words.filter(isNumber)].filter(Boolean);
};

const idsOf = (term: string, tableName: string): [sql: string, parameters: string[]] => {
  const matches = indexMatches(tableName, term);
  const parts = matches.map(
    ({ index, found }) => `SELECT id FROM ${index}_text WHERE rowid IN (SELECT rowid ${found})`,
  );
  return [parts.join(' UNION ALL ') || 'SELECT NULL AS id WHERE 0', matches.flatMap(({ parameters }) => parameters)];
};

/**
 * The query of all matching ids as a set, in no order. Asking the index itself would read every column of each match to
 * rank it: for the first letters of a name that takes longer than everything else.
 */
export const getMatchingIdsQuery = (term: string, tableName: string): [sql: string, parameters: string[]] => {
  const whole = idsOf(term, tableName);
  const [first, ...others] = searchParts(term).map((part) => idsOf(part, tableName));
  if (!first || others.length === 0 || getFtsIndexes(tableName).length === 1) return whole;
  const inOthers = others.map(([ids]) => `id IN (${ids})`).join(' AND ');
  return [
    `${whole[0]} UNION ALL SELECT id FROM (${first[0]}) WHERE ${inOthers}`,
    [whole, first, ...others].flatMap(([, parameters]) => parameters),
  ];
};

const NAMES = 'fts_patient_profiles';

/**
 * The query of the ids of the patients in whose names each word begins just as it was typed, and not only but for an
 * article. Undefined for other tables, and where a number was typed, which says more than the name.
 */
export const getBeginningIdsQuery = (
  terms: readonly string[],
  tableName: string,
): [sql: string, parameters: string[]] | undefined => {
  if (tableName !== 'patient_profiles' || missingIndexes.has(NAMES) || /\p{N}/u.test(terms.join())) return undefined;
  const names = terms.map((term) => `(${normalizeArabic(searchWords(term).join(' AND '))}*)`);
  return [
    `SELECT id FROM ${NAMES}_text WHERE rowid IN (SELECT rowid FROM ${NAMES} WHERE ${NAMES} MATCH ?)`,
    [names.join(' OR ')],
  ];
};

/** The query of the rowids of the matches, which the index can answer alone. */
export const getMatchingPlacesQuery = (term: string, tableName: string): [sql: string, parameters: string[]] => {
  const matches = indexMatches(tableName, term).filter(({ definition }) => !definition.source);
  const parts = matches.map(({ found }) => `SELECT rowid ${found}`);
  return [parts.join(' UNION ALL ') || 'SELECT NULL WHERE 0', matches.flatMap(({ parameters }) => parameters)];
};

const databaseOf = ({ powersync }: SearchSystem) => {
  if (!powersync) throw new Error('The database is not open');
  return powersync;
};

export const searchTable = (system: SearchSystem, term: string, tableName: string, options?: SearchOptions) =>
  databaseOf(system).getAll<{ id: string }>(...getSearchTableQuery(term, tableName, options));

export const getSearchResultsCount = async (system: SearchSystem, term: string, tableName: string) => {
  const ids = new Set<string>();
  for (const { found, parameters } of indexMatches(tableName, term)) {
    const rows = await databaseOf(system).getAll<{ id: string }>(`SELECT id ${found}`, parameters);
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
  const highlightsById = new Map<string, Record<string, string>>();
  for (const { definition, index, marked, found, parameters } of indexMatches(tableName, term)) {
    const texts = definition.columns.map((column, position) => {
      const text = {
        matches: `highlight(${index}, ${position + 1}, '${FTS_HIGHLIGHT_START}', '${FTS_HIGHLIGHT_END}')`,
        all: `'${FTS_HIGHLIGHT_START}' || ${column} || '${FTS_HIGHLIGHT_END}'`,
        nothing: column,
      };
      return `${text[marked]} AS hl_${column}`;
    });
    const rows = await databaseOf(system).getAll<Record<string, string | null>>(
      `SELECT id, ${texts.join(', ')} ${found}${ids ? ' AND id IN (SELECT value FROM json_each(?))' : ''} ORDER BY rank${end === null ? '' : ' LIMIT ?'}`,
      [...parameters, ...(ids ? [JSON.stringify(ids)] : []), ...(end === null ? [] : [end])],
    );
    for (const row of rows) {
      const id = row.id as string;
      const highlights = highlightsById.get(id) ?? {};
      for (const column of definition.columns) highlights[column] = row[`hl_${column}`] ?? '';
      highlightsById.set(id, highlights);
    }
  }
  return [...highlightsById].slice(start, end ?? undefined).map(([id, highlights]) => ({ id, highlights }));
};

export const searchTodosWithFts = async (system: SearchSystem, term: string, options?: SearchOptions) =>
  (await searchTable(system, term, 'todos', options)).map(({ id }) => id);
