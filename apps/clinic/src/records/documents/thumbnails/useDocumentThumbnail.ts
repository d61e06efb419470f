import { useCallback, useSyncExternalStore } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import type { ThumbnailSource } from '#/library/files/ThumbnailSource';
import { thumbnailsOf } from './thumbnailStore';

const doNothing = () => {};

/** The thumbnail of a document, once it has been read. For cells in the viewport: the query for a list has none. */
export const useDocumentThumbnail = (documentId: string | null): ThumbnailSource | undefined => {
  const thumbnails = thumbnailsOf(useSystem());
  const subscribe = useCallback(
    (listener: () => void) => (documentId ? thumbnails.subscribe(documentId, listener) : doNothing),
    [thumbnails, documentId],
  );
  const read = () => (documentId ? thumbnails.get(documentId) : undefined);
  return useSyncExternalStore(subscribe, read, read);
};
