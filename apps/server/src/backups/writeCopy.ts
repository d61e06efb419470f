import { closeSync, fsyncSync, openSync, writeSync } from 'node:fs';
import { constants, deflateRawSync } from 'node:zlib';
import { csvRecord, harmlessText } from '@quorvelane/domain/csv';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import type { TableName } from '@quorvelane/domain/tables';
import Database from 'better-sqlite3';
import { Zip, ZipPassThrough } from 'fflate';
import { clinicTables } from './clinicTables.ts';
import { findNames, keepNames } from './copiedNames.ts';
import { GUIDE_NAME, writeGuide } from './writeGuide.ts';

export type CopyOrder = { database: string; organizationId: string; path: string };
export type CopyContent = { tableCount: number; totalRows: number };

type Clinic = { clinic: string };

/** By it, Excel knows that the file is UTF-8. */
const BYTE_ORDER_MARK = '\ufeff';
const PIECE_LENGTH = 256 * 1024;
const DEFLATED = 8;
/** Level 6, the usual one, saves 3 % and takes half as long again. */
const LEVEL = 4;

/** Packed by Node itself, which is faster than the JavaScript of fflate. */
class ZipEntry extends ZipPassThrough {
  constructor(name: string) {
    super(name);
    this.compression = DEFLATED;
    this.mtime = new Date();
  }

  protected override process(piece: Uint8Array, isLast: boolean) {
    const finishFlush = isLast ? constants.Z_FINISH : constants.Z_SYNC_FLUSH;
    this.ondata(null, deflateRawSync(piece, { level: LEVEL, finishFlush }), isLast);
  }
}

const textOf = (value: unknown) => {
  if (value === null) return '';
  return typeof value === 'string' ? harmlessText(value) : String(value);
};

/**
 * Writes a clinic's rows into a zip, one CSV a table, all as of one moment, and a page that tells which is what. It
 * blocks its thread for as long as it takes, and keeps no more than a piece of them in memory.
 */
export const writeCopy = ({ database, organizationId, path }: CopyOrder): CopyContent => {
  const sqlite = new Database(database, { readonly: true, fileMustExist: true });
  const file = openSync(path, 'w', 0o600);
  try {
    const zip = new Zip((error, data) => {
      if (error) throw error;
      for (let written = 0; written < data.length; ) written += writeSync(file, data, written);
    });
    const add = (name: string) => {
      const entry = new ZipEntry(name);
      zip.add(entry);
      return entry;
    };
    const counts = new Map<TableName, number>();
    // In one transaction: all reads see the moment of the first, whatever is written meanwhile.
    sqlite.exec('begin');
    sqlite.exec(keepNames);
    for (const find of findNames) sqlite.prepare<Clinic>(find).run({ clinic: organizationId });
    for (const { table, columns, keepIds, findIds, read } of clinicTables) {
      sqlite.exec(keepIds);
      for (const find of findIds) sqlite.prepare<Clinic>(find).run({ clinic: organizationId });
      const entry = add(`${getTableNameLabel(table)}.csv`);
      let piece = `${BYTE_ORDER_MARK}${csvRecord(columns)}\r\n`;
      let count = 0;
      const rows = sqlite.prepare<[], unknown[]>(read).raw().iterate();
      for (const row of rows) {
        piece += `${csvRecord(row.map(textOf))}\r\n`;
        count += 1;
        if (piece.length < PIECE_LENGTH) continue;
        entry.push(Buffer.from(piece));
        piece = '';
      }
      entry.push(Buffer.from(piece), true);
      counts.set(table, count);
    }
    add(GUIDE_NAME).push(Buffer.from(writeGuide(counts)), true);
    zip.end();
    fsyncSync(file);
    return { tableCount: counts.size, totalRows: [...counts.values()].reduce((sum, count) => sum + count, 0) };
  } finally {
    closeSync(file);
    sqlite.close();
  }
};
