/*
 * Provides the callback behind a download: it makes sure that the bytes are on this device, then
 * hands the document to the device's own storage. The order matters, as saving starts only after
 * `fetchBytes` has resolved. A failure at any step ends in one alert, and only a completed run is
 * tracked.
 */
import { useCallback } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { useSystem } from '#/library/data/liveQueries';
import { userMessageOf } from '#/library/explainFailure';
import { saveDocumentToDevice } from '#/library/files/sharing/saveDocumentToDevice';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { fetchBytes } from './fetchBytes';
import { type DocumentFile, toShareable } from './toShareable';

const logger = createLogger('documents');

/** Fetches a document, if need be, and saves it among the user's own files. Alerts tell the user of failures. */
export const useDownloadDocument = (patientId?: string) => {
  const { ensureDocuments } = useSystem();
  const alert = useAlert();
  const { trackEvent } = useTracking();
  return useCallback(
    async (row: DocumentFile) => {
      try {
        const document = toShareable(row);
        // Has no sentence for the user, so it is meant for the log; the alert then falls back to
        // its general text.
        if (!document) throw new Error('document has no linked file');
        const source = await ensureDocuments();
        await fetchBytes(source, document.fileId);
        const outcome = await saveDocumentToDevice({ source, ...document });
        if (outcome === 'folder') alert('تم حفظ الملف', 'حُفظ في المجلد الذي اخترته للتنزيلات.');
      } catch (error) {
        const reason = userMessageOf(error);
        // Errors with a message for the user are expected and stay out of the log.
        if (!reason) logger.error('download failed', error);
        alert('تعذّر تنزيل الملف', reason ?? 'تحقّق من اتصالك بالإنترنت ثم أعد المحاولة.');
        // Without this return, a failed download would be tracked as downloaded.
        return;
      }
      if (patientId) trackEvent('document:downloaded', { patientId, documentId: row.id });
    },
    [ensureDocuments, alert, trackEvent, patientId],
  );
};
