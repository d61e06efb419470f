import { NO_ANSWER } from '#/library/api/isUnanswered';
import type { DocumentsEngine } from '#/library/files/createDocumentsEngine';
import { TransferErrorCode } from '#/library/files/vocabulary';
import { isTrulyOffline$ } from '#/library/session/offline';
import { UserFacingError } from '#/utils/UserFacingError';

type Source = Pick<DocumentsEngine, 'cachedUri' | 'requestDownload' | 'getDownloadState' | 'ensureLocalBytes'>;

/**
 * Resolves when this device has a document's bytes, however long their download takes. Where they can't arrive now, the
 * download stays queued, and this rejects at once with a sentence for the user.
 */
export const fetchBytes = async (source: Source, fileId: string): Promise<void> => {
  if (!(await source.cachedUri(fileId))) {
    await source.requestDownload(fileId);
    const download = await source.getDownloadState(fileId);
    if (download?.errorCode === TransferErrorCode.AwaitingUpload)
      throw new UserFacingError('ما زال الملف على الجهاز الذي أضافه، ويصل إلى هنا حالما يُرفع.');
    if (isTrulyOffline$.peek()) throw new UserFacingError('تحقّق من اتصالك بالإنترنت ثم أعد المحاولة.');
  }
  await source.ensureLocalBytes(fileId);
  if (await source.cachedUri(fileId)) return;
  const download = await source.getDownloadState(fileId);
  if (download?.errorCode === TransferErrorCode.Network) throw new UserFacingError(NO_ANSWER);
};
