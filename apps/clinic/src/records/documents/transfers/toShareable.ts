/*
 * Turns a document row into what sharing and saving need, with a fallback name where the name is
 * null or empty, since `||` covers both.
 */
import { UNTITLED_DOCUMENT } from '#/library/files/documentNames';
import type { ShareableDocument } from '#/library/files/sharing/stageForSharing';
import type { ExplorerDocument } from '../ExplorerDocument';

export type DocumentFile = Pick<ExplorerDocument, 'id' | 'name' | 'file_id' | 'mime_type'>;

/** Null for a document without a file. */
export const toShareable = ({ file_id, name, mime_type }: DocumentFile): ShareableDocument | null =>
  file_id ? { fileId: file_id, name: name || UNTITLED_DOCUMENT, mimeType: mime_type } : null;
