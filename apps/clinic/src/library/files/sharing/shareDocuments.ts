import { shareSheet } from '#/device/shareSheet';
import { type DocumentSource, type ShareableDocument, stageForSharing } from './stageForSharing';

/** Many share sheets take one file only. In browsers there may be none that takes files at all. */
export const canShareDocuments = (count: number): boolean => count === 1 && shareSheet.takesFiles;

/** Resolves when the share sheet has been shown. */
export const shareDocuments = async (
  source: DocumentSource,
  documents: readonly ShareableDocument[],
): Promise<void> => {
  const [document, ...others] = documents;
  if (!document) return;
  if (others.length > 0) throw new Error('this platform can only share one document at a time');
  if (!shareSheet.takesFiles) throw new Error('sharing is not available on this device');
  await shareSheet.openFile(await stageForSharing({ source, ...document }));
};
