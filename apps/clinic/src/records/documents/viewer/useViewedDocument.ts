/*
 * Two independent effects follow the document on screen: one sends a tracking event for each new
 * id, the other pins the file in the documents engine. Because the engine arrives asynchronously,
 * the second effect must also handle a cleanup that runs before there is a pin.
 */
import { useEffect, useEffectEvent } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import type { ExplorerDocument } from '../ExplorerDocument';

const logger = createLogger('documents');

/** Tracks that a document is viewed, and keeps its file from being removed from the device meanwhile. */
export const useViewedDocument = (document: ExplorerDocument | undefined) => {
  const { trackEvent } = useTracking();
  const { ensureDocuments } = useSystem();
  // As an effect event, this reads the patient of the latest render without making the effect
  // below run again.
  const track = useEffectEvent((documentId: string) =>
    trackEvent('document:viewed', { patientId: document?.patient_profile_id, documentId }),
  );
  const { id, file_id: fileId } = document ?? {};
  useEffect(() => {
    if (id) track(id);
  }, [id]);
  useEffect(() => {
    if (!fileId) return;
    // If cleanup runs while `ensureDocuments` is pending, this flag prevents a pin that nothing
    // would release.
    let isOver = false;
    let unpin = () => {};
    const pin = async () => {
      const engine = await ensureDocuments();
      if (!isOver) unpin = engine.pinForViewing(fileId);
    };
    pin().catch((error) => logger.warn('A file that is looked at could not be held', error));
    return () => {
      isOver = true;
      unpin();
    };
  }, [fileId, ensureDocuments]);
};
