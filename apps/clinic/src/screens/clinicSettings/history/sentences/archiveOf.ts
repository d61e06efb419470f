/*
 * Reads from an update's diff whether the record was archived or unarchived, leaving the judgement
 * of the old and new values to `classifyFieldChange`.
 */
import type { AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { classifyFieldChange } from '../model/changes';

export const ARCHIVE_FIELDS = ['archived_at', 'archived'];

/** Whether an update archives or unarchives a record; undefined for neither. */
export const archiveOf = ({ diff }: AuditMetadataV2): 'archived' | 'unarchived' | undefined => {
  // The first name in `ARCHIVE_FIELDS` with a diff decides, so `archived_at` outranks `archived`.
  const field = ARCHIVE_FIELDS.find((name) => diff?.[name]);
  const kind = field && classifyFieldChange(field, diff?.[field]?.before, diff?.[field]?.after).kind;
  if (kind === 'flagSet' || kind === 'archived') return 'archived';
  return kind === 'flagCleared' || kind === 'unarchived' ? 'unarchived' : undefined;
};
