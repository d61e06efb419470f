import { beginOpeningFile, type FileOpening } from '#/device/openFile';
import { type DocumentSource, type ShareableDocument, stageForSharing } from './stageForSharing';

/** Whether other applications can show documents. Every platform can, if only by saving what it can't show. */
export const canOpenDocumentExternally = true;

export class NoAppToOpenError extends Error {
  override name = 'NoAppToOpenError';

  constructor(mimeType: string | null | undefined) {
    super(`no installed app handles ${mimeType || 'this file type'}`);
  }
}

type Request = {
  source: DocumentSource;
  document: ShareableDocument;
  /** Begun within the user's press, if the file had to be fetched before it could be opened. */
  opening?: FileOpening;
};

/** Resolves with "saved" where a browser can't show the document, and has put it among the downloads. */
export const openDocumentExternally = async ({
  source,
  document,
  opening = beginOpeningFile(document.mimeType ?? null),
}: Request): Promise<'opened' | 'saved'> => {
  const file = await stageForSharing({ source, ...document });
  try {
    return await opening.show(file);
  } catch (error) {
    if (/ActivityNotFound|No Activity found/i.test(String(error))) throw new NoAppToOpenError(document.mimeType);
    throw error;
  }
};
