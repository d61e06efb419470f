/*
 * Reads the two metadata formats of the history and turns operations and values into text.
 * `isAuditMetadataV2` is the switch between them: version 2 can be converted to whole rows before
 * and after, while `formatMetadataChanges` lists columns for version 1 alone. Operations that
 * aren't in `OPERATIONS` keep their raw name and get the neutral colour, so no caller has to check
 * them first.
 */
import type { AuditMetadataV1, AuditMetadataV2, AuditValues } from '@quorvelane/domain/auditEntries';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { formatFieldValue, formatTimestamp, type ValueSurroundings } from './formatFieldValue';
import { getFieldLabel } from './getFieldLabel';

type Metadata = AuditMetadataV2 | AuditMetadataV1 | null | undefined;

/**
 * Accepts any value, since stored metadata may be null or even a text.
 */
export const isAuditMetadataV2 = (metadata: unknown): metadata is AuditMetadataV2 =>
  typeof metadata === 'object' && metadata !== null && (metadata as { v?: unknown }).v === 2;

/**
 * The diff is spread last, so its old values win: a snapshot name of `new` with a diff from `old`
 * gives `old`. Columns without a diff keep their snapshot value.
 */
const withValuesBefore = ({ snapshot = {}, diff = {} }: AuditMetadataV2): AuditValues => ({
  ...snapshot,
  ...Object.fromEntries(Object.entries(diff).map(([column, { before }]) => [column, before])),
});

/** Converts metadata to version 1, which has the whole row before and after the change. */
export const auditMetadataToV1 = (metadata: Metadata, operation: string): AuditMetadataV1 | null | undefined => {
  // Version 1, null and undefined are returned as they are, whatever the operation.
  if (!isAuditMetadataV2(metadata)) return metadata;
  const { snapshot = {} } = metadata;
  switch (operation) {
    case 'INSERT':
      return { after: snapshot };
    case 'DELETE':
      return { before: snapshot };
    case 'UPDATE':
      return { before: withValuesBefore(metadata), after: snapshot };
    default:
      return undefined;
  }
};

type OperationColor = 'success' | 'info' | 'error';

const OPERATIONS: Readonly<Record<string, { label: string; color: OperationColor }>> = {
  INSERT: { label: 'إضافة', color: 'success' },
  UPDATE: { label: 'تعديل', color: 'info' },
  DELETE: { label: 'حذف', color: 'error' },
};

/**
 * Looks at own keys only, so that an operation named like an inherited property, such as
 * `toString`, isn't taken for a known one.
 */
const operationOf = (operation: string) => (Object.hasOwn(OPERATIONS, operation) ? OPERATIONS[operation] : undefined);

export const getOperationLabel = (operation: string): string => operationOf(operation)?.label ?? operation;
export const getOperationColor = (operation: string): OperationColor => operationOf(operation)?.color ?? 'info';

/** "إضافة المرضى" */
export const getAuditLogSummary = (operation: string, tableName: string): string =>
  `${getOperationLabel(operation)} ${getTableNameLabel(tableName)}`;

export const formatAuditLogTimestamp = (timestamp: string, locale: string): string =>
  formatTimestamp(timestamp, locale);

/**
 * `before` and `after` are formatted texts, but `changed` compares the raw values. Two equal texts
 * can therefore be marked as changed, as with null against an absent column.
 */
export type MetadataChange = { field: string; label: string; before: string; after: string; changed: boolean };

/** All columns of an entry of version 1; none for version 2, which lists its changes itself. */
export const formatMetadataChanges = (
  tableName: string,
  metadata: Metadata,
  locale: string,
  surroundings?: ValueSurroundings,
): MetadataChange[] => {
  if (!metadata || isAuditMetadataV2(metadata)) return [];
  const { before = {}, after = {} } = metadata;
  // The set keeps one entry per column in the order of first appearance: `note, email` before and
  // `last_name, email` after give `note, email, last_name`.
  return [...new Set([...Object.keys(before), ...Object.keys(after)])].map((field) => ({
    field,
    label: getFieldLabel(tableName, field),
    before: formatFieldValue(tableName, field, before[field], locale, surroundings),
    after: formatFieldValue(tableName, field, after[field], locale, surroundings),
    changed: JSON.stringify(before[field]) !== JSON.stringify(after[field]),
  }));
};
