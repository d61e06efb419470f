import type { ExplorerDocument } from '../../ExplorerDocument';
import { describeUploadView, uploadActionFor, uploadTooltip } from '../../transfers/uploadView';
import { useEngineUploadState } from '../../transfers/useEngineTransfers';

/** How far a document is on its way to the clinic; null once it has arrived, and until that is known. */
export const useUpload = ({ file_id, upload_status }: ExplorerDocument) => {
  const isOnItsWay = upload_status !== 'succeeded';
  const engineState = useEngineUploadState(isOnItsWay ? file_id : null);
  // Else this device's own photos would wait for another one after each start.
  if (engineState === undefined) return null;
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
