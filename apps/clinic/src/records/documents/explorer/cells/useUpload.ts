import { useEffect, useState } from 'react';
import { getOrCreateSessionId } from '#/library/files/getOrCreateSessionId';
import { useUser } from '#/library/user/userContext';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { describeUploadView, uploadActionFor, uploadTooltip } from '#/records/documents/transfers/uploadView';
import { useEngineUploadState } from '#/records/documents/transfers/useEngineTransfers';

const useSessionId = () => {
  const { userId } = useUser();
  const [sessionId, setSessionId] = useState<string>();
  useEffect(() => {
    getOrCreateSessionId(userId).then(setSessionId, () => {});
  }, [userId]);
  return sessionId;
};

/** The state of a document's upload; null once it has succeeded, and until its state is known. */
export const useUpload = ({ file_id, upload_status, upload_initiated_by_session_id: sender }: ExplorerDocument) => {
  const isOnItsWay = upload_status !== 'succeeded';
  const sessionId = useSessionId();
  const engineState = useEngineUploadState(isOnItsWay ? file_id : null);
  // Not read yet. Taken for null, this device's own uploads would seem to wait for another device at each start.
  if (engineState === undefined) return null;
  // A document that was just added here has its row a moment before its transfer.
  if (engineState === null && (!sessionId || sender === sessionId)) return null;
  const view = describeUploadView({ engineState, coarseStatus: upload_status, coarseProgress: null, now: Date.now() });
  if (view.status === 'succeeded') return null;
  const isLocal = engineState !== null;
  const action = uploadActionFor(view.status, isLocal);
  return {
    ...view,
    isLocal,
    action,
    words: uploadTooltip(view, action, isLocal),
  };
};

export type Upload = NonNullable<ReturnType<typeof useUpload>>;
