/*
 * Fetches the files of the given rows and then opens the share sheet for all of them at once. Rows
 * without a file are dropped first. If the browser refuses because the press is too long ago, an
 * alert offers a button whose press runs the same steps again. Events are tracked per document,
 * after the sheet has succeeded and only when a patient is known.
 */
import { useCallback } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { CANCEL } from '#/library/confirmAsync';
import { useSystem } from '#/library/data/liveQueries';
import { userMessageOf } from '#/library/explainFailure';
import { canShareDocuments, shareDocuments } from '#/library/files/sharing/shareDocuments';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { fetchBytes } from './fetchBytes';
import { type DocumentFile, toShareable } from './toShareable';

const logger = createLogger('documents');

/**
 * Looks at the message too, since not every cancellation has the name. `String` makes a missing
 * message the word "undefined", which doesn't match, so any thrown value can be tested.
 */
const wasCancelled = (error: unknown) =>
  (error as Partial<Error>)?.name === 'AbortError' || /abort/i.test(String((error as Partial<Error>)?.message));

/** Hands documents to another application by the share sheet. Alerts tell the user of failures. */
export const useShareDocuments = (patientId?: string) => {
  const { ensureDocuments } = useSystem();
  const alert = useAlert();
  const { trackEvent } = useTracking();
  const share = useCallback(
    async (rows: readonly DocumentFile[]) => {
      // Keeps the row's id beside the document, because the events name the row and not the file.
      const shared = rows.flatMap((row) => {
        const document = toShareable(row);
        return document ? [{ id: row.id, document }] : [];
      });
      if (shared.length === 0) return alert('تعذّرت المشاركة', 'لا يوجد ملف لمشاركته.');

      // Runs at most twice: `hand(true)` may offer the button, and its press calls `hand(false)`.
      // A second refusal then ends in the failure alert instead of asking forever.
      const hand = async (mayAskForPress: boolean) => {
        try {
          const source = await ensureDocuments();
          // One after another; the first failure stops the loop before the sheet opens, so a part
          // of the selection is never shared.
          for (const { document } of shared) await fetchBytes(source, document.fileId);
          await shareDocuments(
            source,
            shared.map(({ document }) => document),
          );
        } catch (error) {
          if (wasCancelled(error)) return;
          // Browsers share only right after a press, and the file had to be fetched first.
          if (mayAskForPress && (error as Partial<Error>)?.name === 'NotAllowedError')
            return alert('الملف جاهز للمشاركة', undefined, [
              { text: CANCEL, style: 'cancel' },
              { text: 'مشاركة', onPress: () => void hand(false) },
            ]);
          const reason = userMessageOf(error);
          if (!reason) logger.error('share failed', error);
          return alert('تعذّرت مشاركة الملف', reason ?? 'حاول مرة أخرى.');
        }
        // Every path through `catch` returns, so this line is reached only after a successful
        // share.
        if (patientId) for (const { id } of shared) trackEvent('document:shared', { patientId, documentId: id });
      };
      await hand(true);
    },
    [ensureDocuments, alert, trackEvent, patientId],
  );
  return { share, canShare: canShareDocuments };
};
