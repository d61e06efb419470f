import { type Downloads, downloads, type NewFile } from '#/device/saveFile';
import { createLogger } from '#/library/logging/createLogger';
import { userSetting$ } from '#/library/storage/userSetting';
import { fileNameOf } from './fileNameOf';
import { shareDocuments } from './shareDocuments';
import type { DocumentSource, ShareableDocument } from './stageForSharing';

const logger = createLogger('documents');

/** The folder that the user chose for downloads on this device. They are asked again when it can't be used any more. */
export const downloadFolder$ = userSetting$<{ directoryUri?: string }>('downloadFolder', {});

type FolderDownloads = Extract<Downloads, { kind: 'folder' }>;

const createInFolder = async ({ choose, createFile }: FolderDownloads, fileName: string, mimeType: string) => {
  const folder = downloadFolder$.peek().directoryUri ?? (await choose());
  if (!folder) return null;
  downloadFolder$.set({ directoryUri: folder });
  try {
    return createFile(folder, fileName, mimeType);
  } catch (error) {
    logger.warn('download folder unusable, asking again next time', error);
    downloadFolder$.set({});
    return null;
  }
};

const discard = (file: NewFile) => {
  try {
    file.remove();
  } catch {
    // The whole folder may be gone.
  }
};

const saveToFolder = async (place: FolderDownloads, address: string, fileName: string, mimeType: string) => {
  const file = await createInFolder(place, fileName, mimeType);
  if (!file) return false;
  try {
    await file.fill(address);
    return true;
  } catch (error) {
    logger.warn('direct save failed, falling back to sharing', error);
    discard(file);
    return false;
  }
};

/**
 * Puts a document that is on this device among the user's own files. "browser": as a download, of which the browser
 * tells. "shared": the share sheet was shown instead.
 */
export const saveDocumentToDevice = async ({
  source,
  ...document
}: ShareableDocument & { source: DocumentSource }): Promise<'folder' | 'browser' | 'shared'> => {
  const { fileId, name, mimeType } = document;
  const address = await source.cachedUri(fileId);
  if (!address) throw new Error('no bytes cached after download');
  const fileName = fileNameOf({ fileId, name, mimeType });
  if (downloads !== 'unsupported') {
    if (downloads.kind === 'browser') {
      await downloads.save(address, fileName);
      return 'browser';
    }
    if (await saveToFolder(downloads, address, fileName, mimeType || 'application/octet-stream')) return 'folder';
  }
  await shareDocuments(source, [document]);
  return 'shared';
};
