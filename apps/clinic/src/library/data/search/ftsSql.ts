import { foldArabicSql } from '@quorvelane/domain/arabic';
import { type FtsDefinition, ftsIndexName, TRIGRAM_TOKENIZER } from '@quorvelane/domain/ftsTables';

/** Diacritics count as part of a word: otherwise the tokenizer would split it there. */
const WORDS = "unicode61 remove_diacritics 0 categories ''L* N* Co Mn''";

type RowOf = '' | 'new.' | 'old.';

const storedValue = (row: RowOf, column: string) => `json_extract(${row}data, '$.${column}')`;

/** The id that the index returns, from a stored row or from a trigger's. */
export const ftsIdSql = ({ source }: FtsDefinition, row: RowOf) =>
  source ? storedValue(row, source.idColumn) : `${row}id`;

/**
 * The SQL of one full-text index. It indexes folded text (without diacritics and spelling variants), but its content
 * view returns the original, so highlights show what somebody wrote. Rows must be removed with the values with which
 * they were added: a plain delete would look for the original words, and leave the folded ones in the index.
 */
export const ftsSql = (definition: FtsDefinition, storageTable: string) => {
  const { columns, tokenizer, tableName, suffix = '' } = definition;
  const index = ftsIndexName(definition);
  const view = `${index}_text`;
  const isTrigram = tokenizer === TRIGRAM_TOKENIZER;
  const indexed = (row: RowOf, column: string) =>
    isTrigram ? storedValue(row, column) : foldArabicSql(storedValue(row, column));
  const names = ['rowid', 'id', ...columns].join(', ');
  const values = (row: RowOf) =>
    [`${row}rowid`, ftsIdSql(definition, row), ...columns.map((column) => indexed(row, column))].join(', ');
  /** Rows without any text, such as most treatments, which have no note, are left out of the index. */
  const hasText = (row: RowOf) => columns.map((column) => `${storedValue(row, column)} IS NOT NULL`).join(' OR ');

  const add = `INSERT INTO ${index}(${names}) SELECT ${values('new.')} WHERE ${hasText('new.')};`;
  const take = `INSERT INTO ${index}(${index}, ${names}) SELECT 'delete', ${values('old.')} WHERE ${hasText('old.')};`;
  const isSame = [
    'old.rowid = new.rowid',
    `${ftsIdSql(definition, 'old.')} IS ${ftsIdSql(definition, 'new.')}`,
    ...columns.map((column) => `${storedValue('old.', column)} IS ${storedValue('new.', column)}`),
  ].join(' AND ');
  const trigger = (event: string) => `fts_${event}_trigger_${tableName}${suffix}`;
  const triggers = {
    [trigger('insert')]: `AFTER INSERT ON ${storageTable} BEGIN ${add} END`,
    [trigger('update')]: `AFTER UPDATE ON ${storageTable} WHEN NOT (${isSame}) BEGIN ${take} ${add} END`,
    [trigger('delete')]: `AFTER DELETE ON ${storageTable} BEGIN ${take} END`,
  };

  const dropTriggers = Object.keys(triggers).map((name) => `DROP TRIGGER IF EXISTS ${name}`);
  const createView = `CREATE VIEW IF NOT EXISTS ${view} AS SELECT rowid, ${ftsIdSql(definition, '')} AS id, ${columns
    .map((column) => `${storedValue('', column)} AS ${column}`)
    .join(', ')} FROM ${storageTable}`;

  return {
    /** The index and its triggers; when one is missing, the index may have missed rows. */
    objects: [index, ...Object.keys(triggers)],
    drop: [...dropTriggers, `DROP TABLE IF EXISTS ${index}`, `DROP VIEW IF EXISTS ${view}`],
    /** For an index that can't be created: drops its triggers, and keeps the view of its texts. */
    doWithout: [...dropTriggers, createView],
    createIndex: [
      createView,
      `CREATE VIRTUAL TABLE IF NOT EXISTS ${index} USING fts5(id UNINDEXED, ${columns.join(', ')}, content='${view}', content_rowid='rowid', tokenize='${isTrigram ? TRIGRAM_TOKENIZER : WORDS}')`,
    ],
    refill: [
      `INSERT INTO ${index}(${index}) VALUES ('delete-all')`,
      `INSERT INTO ${index}(${names}) SELECT ${values('')} FROM ${storageTable} WHERE ${hasText('')}`,
    ],
    createTriggers: Object.entries(triggers).map(([name, body]) => `CREATE TRIGGER IF NOT EXISTS ${name} ${body}`),
  };
};
