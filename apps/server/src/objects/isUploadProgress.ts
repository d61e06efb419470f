import { UPLOAD_COLUMNS } from '@quorvelane/domain/uploadColumns';
import type { AnyRow } from '../store/anyRow.ts';

const silent = new Set<string>([...UPLOAD_COLUMNS, 'updated_at']);

/**
 * Whether an update is only an upload's progress. Nobody made it by hand: it is no news for the clinic's history, and
 * nobody is told when it is refused. `unseen` columns count as changed, whatever was sent.
 */
export const isUploadProgress = (before?: AnyRow, after?: AnyRow, unseen: ReadonlySet<string> = new Set()): boolean =>
  !!before &&
  !!after &&
  'upload_status' in before &&
  Object.keys(before).every(
    (name) => silent.has(name) || (!unseen.has(name) && (before[name] ?? null) === (after[name] ?? null)),
  );
