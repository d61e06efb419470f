import { useMemo } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import type { TransferKind } from '../vocabulary';

/** What people can do about transfers. */
export const useTransferControls = () => {
  const { ensureDocuments } = useSystem();
  return useMemo(
    () => ({
      pauseAll: async (kind: TransferKind) => (await ensureDocuments()).pauseAll(kind),
      resumeAll: async (kind: TransferKind) => (await ensureDocuments()).resumeAll(kind),
      retry: async (fileId: string, kind: TransferKind) => (await ensureDocuments()).retryTransfer(fileId, kind),
      /** The file itself stays, and can be transferred later: an upload is only paused. */
      discard: async (fileId: string, kind: TransferKind) => (await ensureDocuments()).cancelTransfer(fileId, kind),
    }),
    [ensureDocuments],
  );
};
