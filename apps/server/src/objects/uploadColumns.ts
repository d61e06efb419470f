import type { AnyRow } from '../store/anyRow.ts';

/** How an upload stands. The device that sends the file writes it to the file and its document. */
export const STATUS_COLUMNS = ['upload_status', 'upload_error', 'num_retries', 'size_bytes'] as const;

/** All that this device writes to the document while nobody does anything. */
export const UPLOAD_COLUMNS = [
  ...STATUS_COLUMNS,
  'upload_progress_percentage',
  'thumbnail_base64',
  'thumbnail_mime_type',
  'thumbnail_width',
  'thumbnail_height',
  'thumbnail_generation_status',
] as const;

const silent = new Set<string>([...UPLOAD_COLUMNS, 'updated_at']);

/**
 * Whether an update only tells how an upload stands. Nobody did that by hand: it is no news for the clinic's history, and
 * nobody is told when it is refused. `unseen` columns count as changed, whatever was sent.
 */
export const tellsOfUpload = (before?: AnyRow, after?: AnyRow, unseen: ReadonlySet<string> = new Set()): boolean =>
  !!before &&
  !!after &&
  'upload_status' in before &&
  Object.keys(before).every(
    (name) => silent.has(name) || (!unseen.has(name) && (before[name] ?? null) === (after[name] ?? null)),
  );
