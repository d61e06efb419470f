import type { DocumentsEngine } from '../createDocumentsEngine';
import { fileNameOf } from './fileNameOf';

export type ShareableDocument = { fileId: string; name: string; mimeType?: string | null };

/** The part of the documents engine that gives other applications access to files. */
export type DocumentSource = Pick<DocumentsEngine, 'cachedUri' | 'stagedUri'>;

/** The document as other applications get it: its address, and the name that it has there. */
export const stageForSharing = async ({
  source,
  fileId,
  name,
  mimeType,
}: ShareableDocument & { source: DocumentSource }) => {
  const fileName = fileNameOf({ fileId, name, mimeType });
  const address = await source.stagedUri(fileId, fileName);
  if (!address) throw new Error('no bytes cached to share');
  return { address, name: fileName, mimeType: mimeType ?? null };
};
