/*
 * Opens a document in three stages: a tab or its equivalent is begun during the press, the bytes
 * are fetched while that tab shows their progress, and then the document is handed to it. The
 * transfer feed drives the status text from the start until the `finally` block. Success is
 * tracked, but only when a patient is known; a failure gives the tab up first and is then
 * explained by an alert, unless the user cancelled.
 */
import { useCallback, useState } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { beginOpeningFile } from '#/device/openFile';
import { useSystem } from '#/library/data/liveQueries';
import { userMessageOf } from '#/library/explainFailure';
import {
  canOpenDocumentExternally,
  NoAppToOpenError,
  openDocumentExternally,
} from '#/library/files/sharing/openDocumentExternally';
import { TransferKind } from '#/library/files/vocabulary';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { describeDownloadView, sayArriving } from './describeDownloadView';
import { fetchBytes } from './fetchBytes';
import { type DocumentFile, toShareable } from './toShareable';
import { transferFeedOf } from './transferFeed';

const logger = createLogger('documents');

/** Opens a document in another application, or in a browser's tab. Alerts tell the user of failures. */
export const useOpenDocument = (patientId?: string | null) => {
  const system = useSystem();
  const { percentFormatter } = useLocale();
  const alert = useAlert();
  const { trackEvent } = useTracking();
  const [isOpening, setIsOpening] = useState(false);
  /** Call it within the press itself: browsers refuse to open a tab later. */
  const open = useCallback(
    async (row: DocumentFile) => {
      const document = toShareable(row);
      // Returns before anything is begun, so no tab is left to give up and the busy state is never
      // set.
      if (!document) return alert('تعذّر فتح الملف', 'لا يوجد ملف لفتحه.');
      const { fileId } = document;
      // Has to stay ahead of the first `await`, since the press is over after it.
      const opening = beginOpeningFile(document.mimeType ?? null);
      const feed = transferFeedOf(system);
      const tell = () =>
        opening.showStatus(
          sayArriving(describeDownloadView(feed.get(fileId, TransferKind.Download) ?? null), percentFormatter.format),
        );
      // The feed reports changes only, so the first status is written by hand.
      tell();
      const stopTelling = feed.follow([fileId], TransferKind.Download, tell);
      setIsOpening(true);
      try {
        const source = await system.ensureDocuments();
        await fetchBytes(source, fileId);
        const outcome = await openDocumentExternally({ source, document, opening });
        // Any outcome other than `saved` counts as opened.
        const event = outcome === 'saved' ? 'document:downloaded' : 'document:opened_externally';
        if (patientId) trackEvent(event, { patientId, documentId: row.id });
      } catch (error) {
        // Comes before the checks below, so that a cancelled opening gives up its tab as well.
        opening.giveUp();
        // A cast with `?.`, because anything can be thrown, even null.
        if ((error as Partial<Error>)?.name === 'AbortError') return;
        if (error instanceof NoAppToOpenError)
          return alert('لا يمكن فتح هذا الملف', 'لا يوجد تطبيق على جهازك يمكنه فتح هذا النوع من الملفات.');
        const reason = userMessageOf(error);
        // Only failures that have no explanation for the user are logged.
        if (!reason) logger.error('open failed', error);
        alert('تعذّر فتح الملف', reason ?? 'حاول مرة أخرى.');
      } finally {
        // Also runs after the early returns above; otherwise `tell` would go on writing to a tab
        // that was given up.
        stopTelling();
        setIsOpening(false);
      }
    },
    [system, percentFormatter, alert, trackEvent, patientId],
  );
  return { open, isOpening, canOpen: canOpenDocumentExternally };
};
