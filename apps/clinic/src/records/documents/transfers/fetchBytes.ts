import { NO_ANSWER } from '#/library/api/isUnanswered';
import type { DocumentsEngine } from '#/library/files/createDocumentsEngine';
import { TransferErrorCode } from '#/library/files/vocabulary';
import { isTrulyOffline$ } from '#/library/session/offline';
import { UserFacingError } from '#/utils/UserFacingError';

type Source = Pick<DocumentsEngine, 'cachedUri' | 'requestDownload' | 'getDownloadState' | 'ensureLocalBytes'>;

/**
 * Brings a document's bytes to this device, however long they are on their way. What can't arrive now is only noted for
 * later, and the user hears of it at once.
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
