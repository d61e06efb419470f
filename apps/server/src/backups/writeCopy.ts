import { closeSync, fsyncSync, openSync, writeSync } from 'node:fs';
import { csvRecord, harmlessText } from '@quorvelane/domain/csv';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import Database from 'better-sqlite3';
import { Zip, ZipDeflate } from 'fflate';
import { clinicTables, ownIdTables } from './clinicTables.ts';

export type CopyOrder = { database: string; organizationId: string; path: string };
export type CopyContent = { tableCount: number; totalRows: number };

/** By it, Excel knows that the file is UTF-8. */
const BYTE_ORDER_MARK = '\ufeff';
const PIECE_LENGTH = 256 * 1024;
/** Level 6 would take half as long again for some percent. */
const COMPRESSION = { level: 3 } as const;

const textOf = (value: unknown) => {
  if (value === null) return '';
  return typeof value === 'string' ? harmlessText(value) : String(value);
};

/**
 * Writes a clinic's rows into a zip, one CSV a table, all as of one moment. It blocks its thread for as long as it
 * takes, and keeps no more than a piece of them in memory.
 */
export const writeCopy = ({ database, organizationId, path }: CopyOrder): CopyContent => {
  const sqlite = new Database(database, { readonly: true, fileMustExist: true });
  const file = openSync(path, 'w', 0o600);
  try {
    const zip = new Zip((error, data) => {
      if (error) throw error;
      for (let written = 0; written < data.length; ) written += writeSync(file, data, written);
    });
    let totalRows = 0;
    // The first read after it is the moment that all others see, whatever is written meanwhile.
    sqlite.exec('begin');
    for (const { create, fill } of ownIdTables) {
      sqlite.exec(create);
      sqlite.prepare<{ clinic: string }>(fill).run({ clinic: organizationId });
    }
    for (const { table, columns, sql } of clinicTables) {
      const entry = new ZipDeflate(`${getTableNameLabel(table)}.csv`, COMPRESSION);
      entry.mtime = new Date();
      zip.add(entry);
      let piece = `${BYTE_ORDER_MARK}${csvRecord(columns)}\r\n`;
      const rows = sqlite.prepare<{ clinic: string }, unknown[]>(sql).raw().iterate({ clinic: organizationId });
      for (const row of rows) {
        piece += `${csvRecord(row.map(textOf))}\r\n`;
        totalRows += 1;
        if (piece.length < PIECE_LENGTH) continue;
        entry.push(Buffer.from(piece));
        piece = '';
      }
      entry.push(Buffer.from(piece), true);
    }
    zip.end();
    fsyncSync(file);
    return { tableCount: clinicTables.length, totalRows };
  } finally {
    closeSync(file);
    sqlite.close();
  }
};
