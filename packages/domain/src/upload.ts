import { Constants } from './enums.ts';
import type { WriteOperation } from './permissions/classifyWrites.ts';
import type { Column } from './tables.ts';

/**
 * The contract of `sync.upload`: what a device sends of its local writes, and what the server answers. A transaction is
 * applied as a whole or refused as a whole.
 */
export type UploadChange = {
  operation: WriteOperation;
  table_name: string;
  id: string;
  row_id: string;
  /** `insert`: all columns; `update`: the changed ones; `delete`: absent. */
  value?: Record<string, unknown>;
  /**
   * The row before the change. `delete`: as far as the device keeps it; `update`: only what is merged: lists and answers
   * (`mergedColumns`), and the amounts of payments.
   */
  previous?: Record<string, unknown>;
  write_id?: string;
  /** Rises with every change that the device queues. */
  client_change_id: number;
};

export type UploadTransaction = {
  id: number | null;
  /**
   * The id of the device's database. Together with `client_change_id` it makes uploads idempotent: a repeated change is
   * recognised.
   */
  client_db_id?: string;
  changes: UploadChange[];
};

export type UploadRequest = { transactions: UploadTransaction[] };

/** Why a change can never be accepted. What a later try can cure is an error of the call instead. */
export const RefusalCode = {
  UnknownTable: 'unknown_table',
  BadValue: 'bad_value',
  OtherClinic: 'other_clinic',
  Forbidden: 'forbidden',
  DoesNotFit: 'does_not_fit',
  /** The only one that refuses nothing: the change was taken, and replaced something that its sender didn't know of. */
  Replaced: 'replaced',
} as const;
export type RefusalCode = (typeof RefusalCode)[keyof typeof RefusalCode];

export type RefusedChange = {
  client_change_id: number;
  table_name: string;
  row_id: string;
  code: RefusalCode;
  /** An Arabic sentence for the person who made the change. */
  message: string;
};

/** What was refused for one reason; the device knows the changes by their numbers. */
export type RefusedChanges = Pick<RefusedChange, 'code' | 'message'> & { client_change_ids: number[] };

export type UploadResult = {
  status: 'success';
  refused: RefusedChanges[];
  /**
   * Clinics that are banned. What the device has sent for them waits on the server, which judges it when they are
   * opened again. Absent when nothing waits.
   */
  banned_clinics?: string[];
};

/**
 * The refusal of a change that waited while its clinic was banned. The device has forgotten the change by then, so its
 * values come along, as JSON.
 */
export type LateRefusal = RefusedChange & {
  /** Rises with every late refusal. */
  number: number;
  operation: UploadChange['operation'];
  value: string | null;
};

/** The size of one request, unpacked. An import is one transaction: this has room for some ten thousand patients. */
export const MAX_UPLOAD_BYTES = 128 * 1024 * 1024;

/**
 * Marks a piece of an upload that no proxy lets pass as a whole: the upload's name, where the piece begins, and the size
 * of the whole. The answer to all but the last is 202, with the number of bytes that have `arrived`.
 */
export const UPLOAD_PIECE_HEADER = 'x-quorvelane-piece';

export type StoredValue = string | number | null;

const DAY = /^(\d{4})-(\d{2})-(\d{2})$/;

const isDate = (text: string) => {
  const match = DAY.exec(text);
  if (!match) return false;
  const [year, month, day] = match.slice(1).map(Number) as [number, number, number];
  const date = new Date(Date.UTC(year, month - 1, day));
  return date.getUTCMonth() === month - 1 && date.getUTCDate() === day;
};

const INSTANT =
  /^(?<day>\d{4}-\d{2}-\d{2})[T ](?<time>\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?)(?:Z|(?<hours>[+-]\d{2}):?(?<minutes>\d{2})?)?$/;

/** Instants are compared as texts, in the one form that devices write; without an offset they are taken as UTC. */
const readInstant = (text: string): string | undefined => {
  const { day = '', time, hours = '+00', minutes = '00' } = INSTANT.exec(text)?.groups ?? {};
  if (!isDate(day)) return undefined;
  const instant = new Date(`${day}T${time}${hours}:${minutes}`);
  return Number.isNaN(instant.getTime()) ? undefined : instant.toISOString();
};

const readTime = (text: string): string | undefined => {
  const [, time, seconds = ':00'] = /^((?:[01]\d|2[0-3]):[0-5]\d)(:[0-5]\d)?$/.exec(text) ?? [];
  return time && time + seconds;
};

const isAllowed = (column: Column, value: unknown) =>
  !column.values || (Constants.public.Enums[column.values] as readonly unknown[]).includes(value);

const readJson = (value: unknown) => {
  if (typeof value !== 'string') return value;
  try {
    return JSON.parse(value) as unknown;
  } catch {
    return undefined;
  }
};

/** Undefined for what JSON can't hold, such as a circular value, or one that is nested too deep. */
export const writeJson = (value: unknown): string | undefined => {
  try {
    return JSON.stringify(value);
  } catch {
    return undefined;
  }
};

/**
 * The stored form of a value that came over the wire, or undefined when the column can't hold it.
 * Booleans may come as true or 1, lists and records as JSON text or as themselves, instants with any offset.
 *
 *     toStored({ kind: 'boolean' }, true) // 1
 *     toStored({ kind: 'list' }, ['owner']) // '["owner"]'
 */
export const toStored = (column: Column, value: unknown): StoredValue | undefined => {
  if (value === null || value === undefined) return null;
  switch (column.kind) {
    case 'boolean':
      return value === true || value === 1 ? 1 : value === false || value === 0 ? 0 : undefined;
    case 'integer':
      return Number.isSafeInteger(value) ? (value as number) : undefined;
    case 'real':
      return Number.isFinite(value) ? (value as number) : undefined;
    case 'list': {
      const items = readJson(value);
      return Array.isArray(items) && items.every((item) => isAllowed(column, item)) ? writeJson(items) : undefined;
    }
    case 'record': {
      const json = readJson(value);
      return json && typeof json === 'object' && !Array.isArray(json) ? writeJson(json) : undefined;
    }
    case 'document':
      if (typeof value === 'string') return readJson(value) === undefined ? undefined : value;
      return typeof value === 'object' ? writeJson(value) : undefined;
  }
  if (typeof value !== 'string') return undefined;
  switch (column.kind) {
    case 'instant':
      return readInstant(value);
    case 'date':
      return isDate(value) || (column.isFromPapers && DAY.test(value)) ? value : undefined;
    case 'time':
      return readTime(value);
    case 'text':
      return isAllowed(column, value) ? value : undefined;
  }
};

/** The value itself: true and false, lists and records, as the change history shows them. */
export const fromStored = (column: Column, stored: StoredValue): unknown => {
  if (stored === null) return null;
  if (column.kind === 'boolean') return stored === 1;
  if (column.kind === 'list' || column.kind === 'record') return readJson(stored);
  return stored;
};
