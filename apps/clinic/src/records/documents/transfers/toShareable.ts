import type { ExplorerDocument } from '../ExplorerDocument';
import type { ShareableDocument } from './stageForSharing';

export type DocumentRow = Pick<ExplorerDocument, 'id' | 'name' | 'file_id' | 'mime_type'>;

/** Null for a document without a file. */
export const toShareable = ({ file_id, name, mime_type }: DocumentRow): ShareableDocument | null =>
  file_id ? { fileId: file_id, name: name || 'بدون عنوان', mimeType: mime_type } : null;
