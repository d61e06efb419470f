import type { Enum } from './enums.ts';
import { UPLOAD_COLUMNS } from './uploadColumns.ts';

/*
 * The history of a clinic's data, as the server keeps it and the application tells it.
 */

export const AUDIT_METADATA_VERSION = 2;

export type AuditValues = Record<string, unknown>;
export type AuditDiff = Record<string, { before?: unknown; after?: unknown }>;

/** The names with which the history tells about a row, as they were at the time of the change. */
export type RelatedNames = {
  patient?: { id?: string; firstName?: string | null; lastName?: string | null; gender?: string | null };
  treatment?: { id?: string; treatmentType?: { name?: string | null }; currency?: string | null };
  treatmentType?: { name?: string | null };
  /** The lab that makes the work, or is paid for it. */
  lab?: { name?: string | null };
  /** By membership id, and by user id where the row names the member by it. */
  memberNames?: Record<string, string>;
  /** By id: all other rows that the changed columns name, as chairs, wallets, labs and services. */
  names?: Record<string, string>;
};

export type AuditMetadataV2 = {
  v: typeof AUDIT_METADATA_VERSION;
  /** The row after the change, or before it was deleted. */
  snapshot?: AuditValues;
  /** What an update changed. */
  diff?: AuditDiff;
  actor?: { gender?: string | null };
  related?: RelatedNames;
};

/** Entries of an older kind: the row before and after. */
export type AuditMetadataV1 = { before?: AuditValues; after?: AuditValues };

export type AuditLogRow = {
  id: string;
  table_name: string;
  operation: Enum<'audit_log_operation'>;
  created_at: string;
  /** The number of the change in the queue of the device that made it. */
  client_change_id: number | string | null;
  /** The member who made it. */
  user_organization_association_id: string | null;
  /** The transaction of the device and that of the server: entries that share both were made at once. */
  local_client_transaction_id: string | null;
  batch_id: string;
  performed_by_user_name: string | null;
  metadata: AuditMetadataV2 | AuditMetadataV1 | null;
};

export type AuditTimelinePage = {
  rows: AuditLogRow[];
  /** Asks for the following page; null after the last one. */
  nextCursor: string | null;
  /** By `batch_id`: how many more entries a large import has than are ever sent. */
  passedOver?: Record<string, number>;
};

/** Columns that nobody changes by hand: the history leaves out a change of these alone. */
export const HIDDEN_DIFF_FIELDS: ReadonlySet<string> = new Set([
  'created_at',
  'updated_at',
  'order_key',
  'sort_order',
  ...UPLOAD_COLUMNS,
]);
