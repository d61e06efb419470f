import type { UserFiles } from '#/device/files/UserFiles';
import { explainFailure } from '#/library/explainFailure';
import type { ShareableDocument } from '#/library/files/sharing/stageForSharing';
import { showToast } from '../toast';

/** Saves the files of refused changes on the device: a photo of teeth that were treated since can't be taken again. */
export const saveRefusedOrTell = async (files: UserFiles, documents: readonly ShareableDocument[]) => {
  try {
    const { saveRefusedDocuments } = await import('#/library/files/sharing/saveRefusedDocuments');
    await saveRefusedDocuments(files, documents);
  } catch (error) {
    const text = explainFailure(error, 'لم تُحفظ كل الملفات');
    showToast({ id: 'refused-documents', text, tone: 'error' });
  }
};
