import { PATIENT_DOCUMENT_COLLECTION } from '@quorvelane/domain/fileCollections';
import type { UserFiles } from '#/device/files/UserFiles';
import { manifestKey } from '../manifestKey';
import { saveDocumentToDevice } from './saveDocumentToDevice';
import type { ShareableDocument } from './stageForSharing';

/**
 * Puts documents that the server did not take among the user's own files. No row names them any more, so the documents
 * engine can't find them.
 */
export const saveRefusedDocuments = async (
  { attachments, staging }: Pick<UserFiles, 'attachments' | 'staging'>,
  documents: readonly ShareableDocument[],
): Promise<void> => {
  const cachedUri = (fileId: string) => attachments.uri(manifestKey(PATIENT_DOCUMENT_COLLECTION, fileId));
  const stagedUri = async (fileId: string, fileName: string) => {
    const uri = await cachedUri(fileId);
    if (!uri || !staging) return uri;
    const copy = `${fileId}/${fileName}`;
    await staging.copyFrom(copy, uri);
    return staging.uri(copy);
  };
  let isOneGone = false;
  for (const document of documents) {
    // One that was deleted here before the server answered must not hold up the others.
    if (await cachedUri(document.fileId)) await saveDocumentToDevice({ source: { cachedUri, stagedUri }, ...document });
    else isOneGone = true;
  }
  if (isOneGone) throw new Error('Not all refused files are on this device');
};
