/*
 * Keeps a throwaway SQLite file next to the server's database, which it attaches under the name
 * `server` to copy from. Preparing queries looks for known names in their SQL, creates the tables,
 * views and search indexes that are still missing, and only then compiles the statements. The
 * function it returns therefore does nothing but run them, and can be timed without the copying.
 * Closing deletes the file, so prepared functions are of no use afterwards.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { foldArabicSql } from '@quorvelane/domain/arabic';
import { FTS_TABLES, ftsIndexName, ftsSourceTable } from '@quorvelane/domain/ftsTables';
import { LIST_INDEXES, PLACE_VIEWS } from '@quorvelane/domain/listIndexes';
import { describe, syncedTableNames } from '@quorvelane/domain/tables';
import Database from 'better-sqlite3';
import type { Query } from '../../e2e/support/compileQuery.ts';

/** The tokenizer of the devices, which keeps marks as parts of words. */
const WORDS = "unicode61 remove_diacritics 0 categories ''L* N* Co Mn''";

const quote = (name: string) => `"${name}"`;

/**
 * The server's rows in plain SQLite, with real columns and the same indexes as on a device: the fastest that a browser
 * could ever be. Tables are copied when a query first needs them.
 */
export const openNativeDatabase = (dataDir: string) => {
  const file = join(dataDir, 'native.db');
  const remove = () => {
    // Write-ahead logging keeps two more files beside the database. Force lets those pass that do
    // not exist.
    for (const ending of ['', '-wal', '-shm']) rmSync(file + ending, { force: true });
  };
  // A run that ended early leaves its file behind, and creating the tables again in it would fail.
  remove();
  const sqlite = new Database(file);
  sqlite.pragma('journal_mode = WAL');
  sqlite.prepare('attach ? as server').run(join(dataDir, 'quorvelane.db'));

  // Tables, views and search indexes share this set, each under its own name. It makes every copy
  // happen once, however many queries ask for it.
  const copied = new Set<string>();
  const copy = (table: (typeof syncedTableNames)[number]) => {
    if (copied.has(table)) return;
    copied.add(table);
    const { columns, indexes = {} } = describe(table);
    // The id is written out separately below, so the described columns must not contain it: SQLite
    // refuses a column named twice.
    const names = Object.keys(columns).map(quote).join(', ');
    sqlite.exec(`create table ${quote(table)} (id text primary key, ${names});
      insert into ${quote(table)} (id, ${names}) select id, ${names} from server.${quote(table)}`);
    // Indexes come after the rows, as filling an indexed table is slower. Index names are shared
    // by the whole database, hence the table's name in front.
    for (const [name, indexed] of Object.entries(indexes)) {
      sqlite.exec(`create index ${quote(`${table}_${name}`)} on ${quote(table)} (${indexed.map(quote).join(', ')})`);
    }
    for (const { name, columns: listed } of LIST_INDEXES.filter((index) => index.table === table)) {
      sqlite.exec(`create index ${name} on ${quote(table)} (${listed.join(', ')})`);
    }
  };
  const copySearchIndex = (definition: (typeof FTS_TABLES)[number]) => {
    const index = ftsIndexName(definition);
    const source = ftsSourceTable(definition);
    if (copied.has(index)) return;
    copied.add(index);
    copy(source);
    const columns = definition.columns.join(', ');
    // The doubled quotes in WORDS are needed because the tokenizer stands inside a quoted SQL
    // string.
    const tokenizer = definition.tokenizer === 'trigram' ? 'trigram' : WORDS;
    // Search rows take over the rowid of their source row, so the source has to be copied first.
    // The text is folded on the way in.
    sqlite.exec(`create virtual table ${index} using fts5(id unindexed, ${columns}, tokenize = '${tokenizer}');
      insert into ${index} (rowid, id, ${columns})
      select rowid, ${definition.source?.idColumn ?? 'id'}, ${definition.columns.map(foldArabicSql).join(', ')} from ${source};
      create view ${index}_text as select rowid, id, ${columns} from ${index}`);
  };

  const createPlaceView = ({ name, table, columns }: (typeof PLACE_VIEWS)[number]) => {
    if (copied.has(name)) return;
    copied.add(name);
    copy(table);
    sqlite.exec(`create view ${name} as select rowid as place, ${columns.join(', ')} from ${quote(table)}`);
  };

  return {
    /** Returns a function that runs the queries one after the other. */
    prepare: (queries: readonly Query[]): (() => void) => {
      for (const { sql } of queries) {
        // An underscore counts as part of a word, so `treatments` is not found inside
        // `old_treatments`. A table that is missed here may still resolve to the attached server
        // database, without the indexes made above.
        for (const table of syncedTableNames) if (new RegExp(`\\b${table}\\b`).test(sql)) copy(table);
        for (const view of PLACE_VIEWS) if (sql.includes(view.name)) createPlaceView(view);
        for (const definition of FTS_TABLES) {
          if (new RegExp(`\\b${ftsIndexName(definition)}(_text)?\\b`).test(sql)) copySearchIndex(definition);
        }
      }
      // SQLite looks up names when it compiles a statement, so this has to follow the copying.
      const statements = queries.map(({ sql, parameters }) => ({ statement: sqlite.prepare(sql), parameters }));
      return () => {
        for (const { statement, parameters } of statements) {
          // Calling `all` on a statement that returns no rows throws, so writes go through `run`.
          if (statement.reader) statement.all(...parameters);
          else statement.run(...parameters);
        }
      };
    },
    close: () => {
      sqlite.close();
      remove();
    },
  };
};
